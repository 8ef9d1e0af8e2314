import { softKeyboard } from '~/platform/soft_keyboard.ts';

/**
 * Whether somebody walks through the app with keys, and so has to see what has the focus. Style sheets ask
 * for `:root[data-key-walk]`. `:focus-visible` alone won't do: phones' keyboards send keys, too, and after
 * them the browser takes a tap for a step.
 */
export const isKeyWalk = (): boolean => document.documentElement.dataset.keyWalk !== undefined;

/** Notes whether somebody goes from thing to thing by keys, until the next press. Returns what ends it. */
export function followKeyWalk(): () => void {
  const { dataset } = document.documentElement;
  const pressed = ({ key, target, defaultPrevented }: KeyboardEvent) => {
    const isInText = target instanceof Element && target.matches('input, textarea, [contenteditable]');
    // From a field, Tab leads on, unless the text has use for it or the keyboard on the screen sends it.
    const isStep = isInText
      ? key === 'Tab' && !defaultPrevented && softKeyboard().height === 0
      : /^(Tab|Arrow.+)$/.test(key);
    if (isStep) dataset.keyWalk = '';
  };
  const touched = () => {
    delete dataset.keyWalk;
  };
  window.addEventListener('keydown', pressed);
  window.addEventListener('pointerdown', touched, { capture: true });
  return () => {
    window.removeEventListener('keydown', pressed);
    window.removeEventListener('pointerdown', touched, { capture: true });
  };
}
