import type { CharacterShortcutEvent } from '../services/keyboard/character_shortcut_event.ts';
import { blockShortcuts, dividerShortcuts } from './block_shortcuts.ts';
import { enterShortcuts } from './enter_shortcuts.ts';

/** A sign that is merely typed on a phone: what it stands for is in the toolbar. */
export const slashShortcut: CharacterShortcutEvent = {
  key: 'show the slash menu',
  character: '/',
  handler: () => false,
};

/** What typed characters do in any document, in the order in which they are tried. */
export const standardCharacterShortcuts: readonly CharacterShortcutEvent[] = [
  ...enterShortcuts,
  ...blockShortcuts,
  slashShortcut,
  ...dividerShortcuts,
];
