import type { EditorState } from '~/editor/core/editor_state.ts';
import { type Keybinding, parseKeybinding } from './keybinding.ts';

/**
 * What became of a key: a command took it, it goes on to the next command, or it goes to none of them
 * and to the text field instead.
 */
export type KeyEventResult = 'handled' | 'ignored' | 'skipRemainingHandlers';

type CommandShortcut = {
  /** Names the command for those who run it or give it other keys. */
  readonly key: string;
  /** The keys that run it, such as "ctrl+y,ctrl+shift+z". */
  readonly command: string;
  readonly description: string;
  readonly handler: (state: EditorState) => KeyEventResult;
};

/** Something that the user can do to a document, and the keys that do it. */
export class CommandShortcutEvent implements CommandShortcut {
  readonly key: string;
  readonly description: string;
  readonly handler: (state: EditorState) => KeyEventResult;
  #command = '';
  #keybindings: readonly Keybinding[] = [];

  constructor({ key, command, description, handler }: CommandShortcut) {
    this.key = key;
    this.description = description;
    this.handler = handler;
    this.updateCommand(command);
  }

  get command(): string {
    return this.#command;
  }

  get keybindings(): readonly Keybinding[] {
    return this.#keybindings;
  }

  /** Gives it other keys. An empty text leaves those that it has. */
  updateCommand(command: string): void {
    if (command === '') return;
    this.#command = command;
    this.#keybindings = command.split(',').map(parseKeybinding);
  }

  execute(state: EditorState): KeyEventResult {
    return this.handler(state);
  }

  /** The same command, whose keys can change without changing these. */
  copy(): CommandShortcutEvent {
    return new CommandShortcutEvent(this);
  }

  toString(): string {
    return `CommandShortcutEvent(key: ${this.key}, command: ${this.command}, handler: ${this.handler.name})`;
  }
}
