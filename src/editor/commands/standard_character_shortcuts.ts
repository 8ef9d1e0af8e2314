import type { CharacterShortcutEvent } from '../services/keyboard/character_shortcut_event.ts';
import { enterShortcut } from './enter_shortcut.ts';
import { signShortcut } from './sign_shortcut.ts';
import { wordSignShortcuts } from './word_sign_shortcuts.ts';

/** What typed characters do in any document, in the order in which they are tried. */
export const standardCharacterShortcuts: readonly CharacterShortcutEvent[] = [
  enterShortcut,
  signShortcut,
  ...wordSignShortcuts,
];
