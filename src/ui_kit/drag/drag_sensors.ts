import {
  type KeyboardCoordinateGetter,
  KeyboardSensor,
  type KeyboardSensorProps,
  MouseSensor,
  TouchSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { holdKeys } from './hold_keys.ts';

/** How long a finger rests on a thing before it lifts it: a shorter touch taps or scrolls. */
const longPress = 400;

/** Enter stays free to open what it stands on. */
const keyboardCodes = { start: ['Space'], end: ['Space', 'Enter'], cancel: ['Escape'] };

/** It listens to the arrow keys only a moment after the space bar. */
class PatientKeyboardSensor extends KeyboardSensor {
  constructor(props: KeyboardSensorProps) {
    const end = holdKeys();
    super(props);
    end();
  }
}

/** A finger lifts by a long press, a mouse by moving, the keyboard by the space bar. */
export const useDragSensors = (coordinateGetter: KeyboardCoordinateGetter) =>
  useSensors(
    useSensor(TouchSensor, { activationConstraint: { delay: longPress, tolerance: 8 } }),
    useSensor(MouseSensor, { activationConstraint: { distance: 6 } }),
    useSensor(PatientKeyboardSensor, { coordinateGetter, keyboardCodes }),
  );
