import type { Selection } from '~/editor/core/selection.ts';
import { isApple } from '~/platform/is_apple.ts';
import type { Point } from '../geometry/editor_geometry.ts';
import type { SelectionService } from './selection_service.ts';

/** What fingers and mice need of the editor that they select in. */
export interface Gestures {
  readonly selection: SelectionService;
  /** Scrolls a step when the point is at the screen's edge, and says whether it did. */
  readonly scrollAtEdge: (point: Point) => boolean;
  /** Asks for the keyboard. Called within the gesture: phones show it only then. */
  readonly focus: () => void;
  /** The device answers the finger. */
  readonly giveHaptic: () => void;
}

/** Where people type, or choose, on their own. */
export const takesFocus = 'input, textarea, select, [contenteditable], [data-own-focus]';

/** What is no part of the text: what stands above and below it, its tools, and whatever says so. */
const isApart = `${takesFocus}, [data-outside-text], [data-text-tools], [data-own-taps]`;

const isOn = ({ target }: Event, things: string) => (target as Element).closest(things) !== null;

/** Whether the text is meant, and not something that answers taps itself. */
export const isOnText = (event: Event): boolean => !isOn(event, `${isApart}, button, a`);

/** Whether it is a button that stands in the text, such as a date, or a task's box: one selects from there, too. */
export const isOnButtonInText = (event: Event): boolean => isOn(event, 'button, a') && !isOn(event, isApart);

/** On Apple's computers Control makes the second button of the first. */
export const isSecondButton = ({ button, ctrlKey }: MouseEvent): boolean =>
  button === 2 || (button === 0 && ctrlKey && isApple());

/** Once for the caret, twice for the word, three times for the whole block. */
export function tappedSelection(
  selection: SelectionService,
  taps: 1 | 2 | 3,
  point: Point,
): Selection | null {
  if (taps === 1) return selection.caretAt(point);
  return taps === 2 ? selection.wordAt(point) : selection.blockAt(point);
}

type Listeners = {
  readonly [Name in keyof HTMLElementEventMap]?: (event: HTMLElementEventMap[Name]) => void;
};

/** Returns what ends it. */
export function listen(element: HTMLElement, listeners: Listeners): () => void {
  const listening = new AbortController();
  for (const [name, listener] of Object.entries(listeners)) {
    element.addEventListener(name, listener as EventListener, { signal: listening.signal });
  }
  return () => listening.abort();
}
