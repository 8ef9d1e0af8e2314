import { equals } from '~/base/equals.ts';
import { isPackaged } from './packaged.ts';

/** The keyboard that is drawn on the screen, in CSS pixels. */
export interface SoftKeyboard {
  /** 0 while it is hidden. */
  readonly height: number;
  /** How much of the page's lower end lies under it: 0 where the system shortens the page instead. */
  readonly covered: number;
  /** How far the page was moved up beside it, by the system or by a finger. */
  readonly movedUp: number;
}

let keyboard: SoftKeyboard = { height: 0, covered: 0, movedUp: 0 };
const listeners = new Set<(keyboard: SoftKeyboard) => void>();
let lastCovered: number | undefined;
let isWatching = false;

export function softKeyboard(): SoftKeyboard {
  if (!isWatching) watch();
  return keyboard;
}

/** How much it covered when it was last up; undefined until it was. */
export const lastCoveredBySoftKeyboard = (): number | undefined => lastCovered;

/** Calls back at each change, until the function that it returns is called. */
export function watchSoftKeyboard(listener: (keyboard: SoftKeyboard) => void): () => void {
  if (!isWatching) watch();
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Browser bars and a strip of suggestions also take a little room, but are no keyboard. */
const leastHeight = 100;

function watch(): void {
  isWatching = true;
  // The packed app is told the height; a browser only shows it by what is left of the page.
  let toldHeight: number | undefined;
  const update = () => {
    const left = window.visualViewport;
    const missing = left ? Math.round(window.innerHeight - left.height * left.scale) : 0;
    const hidden = missing < leastHeight ? 0 : missing;
    // A page that is zoomed in on is moved by fingers.
    const movedUp = left?.scale === 1 ? Math.min(Math.round(left.offsetTop), hidden) : 0;
    const next = { height: toldHeight ?? hidden, covered: hidden - movedUp, movedUp };
    if (equals(next, keyboard)) return;
    keyboard = next;
    if (next.height > 0) lastCovered = next.covered;
    for (const listener of [...listeners]) listener(keyboard);
  };
  window.visualViewport?.addEventListener('resize', update);
  window.visualViewport?.addEventListener('scroll', update);
  update();
  if (!isPackaged()) return;
  const hear = (height: number) => {
    toldHeight = height;
    update();
  };
  import('@capacitor/keyboard')
    .then(async ({ Keyboard }) => {
      await Keyboard.addListener('keyboardWillShow', ({ keyboardHeight }) => hear(keyboardHeight));
      await Keyboard.addListener('keyboardWillHide', () => hear(0));
    })
    .catch(() => {});
}
