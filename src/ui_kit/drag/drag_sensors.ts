import {
  type KeyboardCoordinateGetter,
  KeyboardSensor,
  type KeyboardSensorProps,
  MouseSensor,
  TouchSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { longPress } from '../elements/use_hold.ts';
import { holdKeys } from './hold_keys.ts';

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

/**
 * Keeps the library from scrolling at the arrow keys, since the steps bring each place into sight themselves. It would
 * scroll on from there, and on a page from right to left it counts a scroll that doesn't happen.
 */
class StillKeyboardSensor extends PatientKeyboardSensor {
  constructor({ context, ...props }: KeyboardSensorProps) {
    const still = {
      get current() {
        return { ...context.current, scrollableAncestors: [] };
      },
    };
    super({ ...props, context: still });
  }
}

/**
 * A finger lifts by a long press, a mouse by moving, the keyboard by the space bar. `stepsScroll` says whether the steps
 * of the arrow keys bring their places into sight.
 */
export const useDragSensors = (coordinateGetter: KeyboardCoordinateGetter, stepsScroll = false) =>
  useSensors(
    // A shorter touch taps or scrolls.
    useSensor(TouchSensor, { activationConstraint: { delay: longPress, tolerance: 8 } }),
    useSensor(MouseSensor, { activationConstraint: { distance: 6 } }),
    useSensor(stepsScroll ? StillKeyboardSensor : PatientKeyboardSensor, { coordinateGetter, keyboardCodes }),
  );
