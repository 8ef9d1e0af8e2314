import { EditorLog } from '~/editor/core/editor_log.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { CharacterShortcutEvent } from './character_shortcut_event.ts';
import { CommandShortcutEvent, type KeyEventResult } from './command_shortcut_event.ts';
import { type KeyPress, pressOf } from './key_press.ts';
import { matchesKeybinding } from './keybinding.ts';

type Shortcuts = {
  /** Tried in this order. */
  readonly commands: readonly CommandShortcutEvent[];
  readonly characters: readonly CharacterShortcutEvent[];
};

/** The one road from keys to an editor's commands, whether they are real or on the screen. */
export class CommandDispatcher {
  shortcuts: Shortcuts = { commands: [], characters: [] };
  /** Whether the present key has been held down since the one before. */
  isKeyHeld = false;
  readonly #state: EditorState;
  readonly #ofBlocks: readonly CommandShortcutEvent[];

  constructor(state: EditorState) {
    this.#state = state;
    this.#ofBlocks = state.blockTypes.all.flatMap(({ commands = [] }) =>
      commands.map((command) => new CommandShortcutEvent(command)),
    );
  }

  /** Hands the key to the commands that are bound to it, until one takes it. */
  press(press: KeyPress): KeyEventResult {
    for (const shortcut of [...this.#ofBlocks, ...this.shortcuts.commands]) {
      if (!shortcut.keybindings.some((binding) => matchesKeybinding(binding, press))) continue;
      const result = shortcut.execute(this.#state, this.isKeyHeld);
      if (result === 'ignored') continue;
      const word = result === 'handled' ? 'handled' : 'skip';
      EditorLog.debug('keyboard', () => `keyboard service - ${word} by command shortcut event: ${shortcut}`);
      return result;
    }
    return 'ignored';
  }

  /**
   * Hands a typed character to its shortcuts. False when none took it: it is then to be typed. `state` can be a copy of
   * the document, to find out whether the character has a meaning there.
   */
  type(character: string, state = this.#state): boolean {
    return this.shortcuts.characters.some(
      (shortcut) => (shortcut.character ?? character) === character && shortcut.handler(state, character),
    );
  }

  /** Enter, from whatever keyboard. False when it is to be typed as a line break. */
  enter(): boolean {
    const isHandled = this.press(pressOf('enter')) === 'handled' || this.type('\n');
    // However fast somebody writes on, undo takes back the next line's words alone.
    if (isHandled) this.#state.undoManager.seal();
    return isHandled;
  }

  /** Backspace where there is no character to take away, or a selection. */
  backspace(): void {
    this.press(pressOf('backspace'));
  }
}
