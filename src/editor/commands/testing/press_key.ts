/*
 * Runs keys and typed characters through the standard shortcuts on a bare EditorState, without a
 * page or an input field. A new dispatcher is built for each call, so nothing kept in a dispatcher
 * reaches the next press. Both helpers take the input first and the state second, which lets a
 * test hand over press('Control+b') as an edit.
 */
import type { EditorState } from '~/editor/core/editor_state.ts';
import { CommandDispatcher } from '../../services/keyboard/command_dispatcher.ts';
import type { KeyEventResult } from '../../services/keyboard/command_shortcut_event.ts';
import { keyPressOf } from '../../services/keyboard/key_press.ts';
import { standardCharacterShortcuts } from '../standard_character_shortcuts.ts';
import { standardCommandShortcuts } from '../standard_command_shortcuts.ts';

export function standardDispatcher(state: EditorState): CommandDispatcher {
  const dispatcher = new CommandDispatcher(state);
  dispatcher.shortcuts = { commands: standardCommandShortcuts, characters: standardCharacterShortcuts };
  return dispatcher;
}

/** Presses a key such as "Control+Backspace" in an editor with the standard commands; with "..." it is held down. */
export const press =
  (keys: string) =>
  (state: EditorState): KeyEventResult => {
    // The dots go before the split, or they would stay on the key's name: "Control+Backspace..."
    // gives "Control" and "Backspace".
    const held = keys.replace('...', '').split('+');
    const dispatcher = standardDispatcher(state);
    dispatcher.isKeyHeld = keys.endsWith('...');
    return dispatcher.press(
      keyPressOf({
        key: held.at(-1)!,
        code: '',
        location: 0,
        ctrlKey: held.includes('Control'),
        shiftKey: held.includes('Shift'),
        altKey: held.includes('Alt'),
        metaKey: false,
      }),
    );
  };

/** Types one character; false when no shortcut takes it. */
export const type =
  (character: string) =>
  (state: EditorState): boolean =>
    standardDispatcher(state).type(character);
