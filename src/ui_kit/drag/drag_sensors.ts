import {
  type KeyboardCoordinateGetter,
  KeyboardSensor,
  MouseSensor,
  TouchSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core';

/** How long a finger rests on a thing before it lifts it: a shorter touch taps or scrolls. */
const longPress = 400;

/** Enter stays free to open what it stands on. */
const keyboardCodes = { start: ['Space'], end: ['Space', 'Enter'], cancel: ['Escape'] };

/** A finger lifts by a long press, a mouse by moving, the keyboard by the space bar. */
export const useDragSensors = (coordinateGetter: KeyboardCoordinateGetter) =>
  useSensors(
    useSensor(TouchSensor, { activationConstraint: { delay: longPress, tolerance: 8 } }),
    useSensor(MouseSensor, { activationConstraint: { distance: 6 } }),
    useSensor(KeyboardSensor, { coordinateGetter, keyboardCodes }),
  );
