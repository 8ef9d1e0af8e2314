import { belongsToWord } from './belongs_to_word.ts';
import { holdPaste, pasteHeld, withPastedWords } from './held_pastes.ts';

/** Has the focus until there is a text to write in. */
interface StandIn {
  readonly field: HTMLTextAreaElement;
  readonly focusBefore: Element | null;
  readonly end: KeyboardCall;
  isComposing: boolean;
}

let standIn: StandIn | undefined;

/** Removes the field, and returns what was typed if no text has taken it. */
export interface KeyboardCall {
  (): string;
  /** What was typed so far, and still waits for its text. */
  readonly words: () => string;
}

/** A hasty thumb taps twice within this time, and hits what has come up by then. */
const doubleTap = 400;

interface CallOptions {
  /** Is put before what is typed from now on. */
  readonly typed?: string | undefined;
  /** As in a table: Tab leads on to the next text, also when it is pressed before the first one is open. */
  readonly keepsTabs?: boolean;
  /**
   * Gets what was typed when somebody presses elsewhere before the text is there. Otherwise the words would land in
   * whatever is pressed.
   */
  readonly onLeft?: ((words: string) => void) | undefined;
  /** Called when Escape says that there is nothing to write. */
  readonly onEscape?: () => void;
}

/**
 * Brings up the soft keyboard for a text that isn't open yet. An iPhone shows it only for a focus that is given during
 * a tap, and keeps it while the focus moves from field to field. So an invisible field takes the focus at once, and
 * passes it on with all that was typed meanwhile. `name` is the text's, for screen readers. Returns a function to call
 * if no text opens, which removes the field and returns what was typed.
 */
export function callKeyboard(
  name: string,
  { typed = '', keepsTabs = false, onLeft, onEscape }: CallOptions = {},
): KeyboardCall {
  // Under Node there is no screen.
  if (!globalThis.document) return Object.assign(() => '', { words: () => '' });
  // It waits for the same text, such as one that has opened and still has to be read.
  if (standIn) return standIn.end;
  const field = document.createElement('textarea');
  field.ariaLabel = name;
  // Smaller letters would let a phone zoom in.
  field.style.cssText =
    'position: fixed; inset: 0 auto auto 0; inline-size: 1px; block-size: 24px; padding: 0; border: 0; font-size: 16px; opacity: 0; pointer-events: none';
  const focusBefore = document.activeElement;
  field.value = typed;
  let left = '';
  const remove = () => {
    if (standIn?.field === field) standIn = undefined;
    const isWaiting = document.activeElement === field;
    field.remove();
    window.removeEventListener('pointerdown', leave, true);
    if (isWaiting && focusBefore instanceof HTMLElement) focusBefore.focus({ preventScroll: true });
  };
  const take = () => {
    if (document.activeElement === field) left = field.value;
    remove();
    const words = left;
    left = '';
    return withPastedWords(words);
  };
  const leave = () => field.value && onLeft?.(take());
  if (onLeft) window.addEventListener('pointerdown', leave, true);
  const words = () => withPastedWords(standIn?.field === field ? field.value : left);
  const end = Object.assign(take, { words });
  const own: StandIn = { field, focusBefore, end, isComposing: false };
  standIn = own;
  for (const type of ['compositionstart', 'compositionend']) {
    field.addEventListener(type, () => {
      own.isComposing = type === 'compositionstart';
    });
  }
  field.addEventListener('blur', ({ relatedTarget }) => {
    // The whole window was left, and the focus comes back with it.
    if (document.activeElement === field) return;
    standIn = undefined;
    if (relatedTarget instanceof Element && relatedTarget.matches('input, textarea')) {
      untyped = field.value + untyped;
    } else {
      left = field.value;
    }
    // Not before the next field is ready for it.
    queueMicrotask(() => {
      remove();
      void typeOn();
    });
  });
  field.addEventListener('paste', (event) => {
    event.preventDefault();
    if (event.clipboardData) document.execCommand('insertText', false, holdPaste(event.clipboardData));
  });
  field.addEventListener('keydown', (event) => {
    if (belongsToWord(event)) return;
    // Escape closes what was to open, or says that there is nothing to write.
    if (event.key === 'Escape') {
      remove();
      onEscape?.();
    }
    // It would lead away from the text, and what was typed would be lost.
    if (event.key !== 'Tab') return;
    event.preventDefault();
    if (keepsTabs && !event.shiftKey) field.setRangeText('\t', field.value.length, field.value.length, 'end');
  });
  if (!typed && !isByKeys(window.event)) keepFocusFrom(performance.now());
  document.body.append(field);
  field.focus({ preventScroll: true });
  field.setSelectionRange(typed.length, typed.length);
  return end;
}

/** A click that follows a key is meant. */
const isByKeys = (event: Event | undefined) =>
  event instanceof KeyboardEvent ||
  (event instanceof MouseEvent && event.type === 'click' && event.detail === 0);

/** By the taps' own times: a busy phone may come to the second one late. */
function keepFocusFrom(time: number): void {
  const keepFocus = (event: MouseEvent) => {
    if (event.timeStamp < time + doubleTap) event.preventDefault();
    else window.removeEventListener('mousedown', keepFocus, true);
  };
  window.addEventListener('mousedown', keepFocus, true);
}

/** What was typed before its text was there. */
let untyped = '';
let isTyping = false;

/**
 * One by one, as they were typed: so signs at a line's start become what they would have become there, and a Tab leads to
 * the next text, which may have to be waited for, too.
 */
async function typeOn(): Promise<void> {
  if (isTyping) return;
  isTyping = true;
  try {
    while (untyped) {
      const [letter = ''] = untyped;
      untyped = untyped.slice(letter.length);
      await type(letter);
    }
  } finally {
    isTyping = false;
  }
}

/** Types into the text that has the focus. A Tab, and a line's end where a text has none, are keys. */
async function type(letter: string): Promise<void> {
  if (pasteHeld(letter)) return;
  const activeElement = document.activeElement!;
  const isKey = letter === '\t' || (letter === '\n' && !takesLines(activeElement));
  if (!isKey) {
    document.execCommand('insertText', false, letter);
    return;
  }
  const key = letter === '\t' ? 'Tab' : 'Enter';
  const pressed = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
  if (activeElement.dispatchEvent(pressed) && activeElement instanceof HTMLInputElement) {
    activeElement.form?.requestSubmit();
  }
}

/** What names another use of the Enter key has something better to do with it. */
const takesLines = (field: Element) =>
  !(field instanceof HTMLInputElement) && !field.matches('[enterkeyhint]:not([enterkeyhint="enter"])');

/** Whether the focus waits for a text: nothing else may take it, or the keyboard would go. */
export const isKeyboardCalled = (): boolean => standIn !== undefined;

/** Resolves when no word is being composed in the invisible field: taking the focus would break it off. */
export async function whenComposed(): Promise<void> {
  while (standIn?.isComposing) await new Promise((resolve) => setTimeout(resolve, 10));
}

/** Whether something was typed that waits for its text. */
export const hasWaitingWords = (): boolean => standIn !== undefined && standIn.field.value !== '';

/** What has the focus or, while it waits for a text, had it before. */
export const focusedElement = (): Element | null => standIn?.focusBefore ?? document.activeElement;
