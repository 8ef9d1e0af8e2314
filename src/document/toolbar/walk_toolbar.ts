import { ServiceKey } from '~/base/services.ts';
import type { KeyboardService } from '~/editor/services/input/keyboard_service.ts';
import { CommandShortcutEvent } from '~/editor/services/keyboard/command_shortcut_event.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';

/** Gives the focus to the toolbar of an open document. */
export const toolbarEntranceKey = new ServiceKey<() => void>('the way into the toolbar');

export const enterToolbarCommand = new CommandShortcutEvent({
  key: 'enter the toolbar',
  command: 'alt+f10',
  description: 'Go to the toolbar',
  handler: ({ services }) => {
    const enter = services.get(toolbarEntranceKey);
    enter?.();
    return enter ? 'handled' : 'ignored';
  },
});

/**
 * Lets somebody walk from button to button with the arrow keys, also into an open menu. What is selected stays.
 * Escape and Tab lead back to the text.
 */
export function walkToolbar(toolbar: HTMLElement, keyboard: KeyboardService): void {
  const buttons = () => [
    ...toolbar.querySelectorAll<HTMLElement>('button:not(:disabled, [tabindex="-1"]), input, select'),
  ];
  let last = buttons()[0];
  if (!last) return;
  const release = keyboard.keepFocus();
  const walking = new AbortController();
  const end = () => {
    walking.abort();
    release();
  };
  const pressed = (event: KeyboardEvent) => {
    // The toolbar may be gone: its last button ends the writing.
    if (!toolbar.isConnected) return;
    // A button that can't be pressed any more has lost the focus.
    const isHere = toolbar.contains(event.target as Node) || event.target === document.body;
    if (!isHere || belongsToWord(event)) return;
    if (event.key === 'Escape' || event.key === 'Tab') end();
    else {
      const next = nextButton(buttons(), last!, event.key);
      if (!next) return;
      last = next;
      next.focus();
    }
    event.preventDefault();
    event.stopPropagation();
  };
  const focused = ({ target }: FocusEvent) => {
    if (toolbar.contains(target as Node)) last = target as HTMLElement;
    else end();
  };
  window.addEventListener('keydown', pressed, { capture: true, signal: walking.signal });
  window.addEventListener('focusin', focused, { signal: walking.signal });
  last.focus();
}

/** Left and right go along the rows as they are read, up and down to the nearest button there. */
function nextButton(
  buttons: readonly HTMLElement[],
  from: HTMLElement,
  key: string,
): HTMLElement | undefined {
  if (key === 'Home') return buttons[0];
  if (key === 'End') return buttons.at(-1);
  const isTurned = from.matches(':dir(rtl)');
  if (key === (isTurned ? 'ArrowLeft' : 'ArrowRight')) return buttons.find((each) => isBehind(each, from));
  if (key === (isTurned ? 'ArrowRight' : 'ArrowLeft')) {
    return buttons.findLast((each) => isBehind(from, each));
  }
  if (key !== 'ArrowUp' && key !== 'ArrowDown') return undefined;
  const here = from.getBoundingClientRect();
  const middle = here.left + here.width / 2;
  const distances = buttons.flatMap((button) => {
    const { top, bottom, left, width } = button.getBoundingClientRect();
    const away = key === 'ArrowDown' ? top - here.bottom : here.top - bottom;
    return away < -1 ? [] : [{ button, away: away * 1000 + Math.abs(left + width / 2 - middle) }];
  });
  return distances.sort((a, b) => a.away - b.away)[0]?.button;
}

const isBehind = (one: HTMLElement, other: HTMLElement) =>
  (other.compareDocumentPosition(one) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
