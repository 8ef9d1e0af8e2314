import { isApple } from './is_apple.ts';
import { shortcutLetter } from './shortcut_letter.ts';

/** As browsers call it in their `beforeinput` events. */
export type WayInHistory = 'historyUndo' | 'historyRedo';

/** What a key stands for that undoes or redoes; nothing for all others. */
export function wayInHistory(press: KeyboardEvent): WayInHistory | undefined {
  const { altKey, ctrlKey, metaKey, shiftKey } = press;
  if (altKey || !(isApple() ? metaKey : ctrlKey)) return;
  const letter = shortcutLetter(press);
  if (letter === 'z') return shiftKey ? 'historyRedo' : 'historyUndo';
  return letter === 'y' && !isApple() ? 'historyRedo' : undefined;
}
