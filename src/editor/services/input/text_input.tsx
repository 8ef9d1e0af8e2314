import type { CharacterShortcutEvent } from '../keyboard/character_shortcut_event.ts';
import type { CommandShortcutEvent } from '../keyboard/command_shortcut_event.ts';

export interface TextInputProps {
  readonly commandShortcuts: readonly CommandShortcutEvent[];
  readonly characterShortcuts: readonly CharacterShortcutEvent[];
}

/**
 * Drawn once in each editor that can be written in, over the text, at the top left of the document
 * (`position: relative`): a place inside of it scrolls along.
 */
export function TextInput(_: TextInputProps) {
  return null;
}
