import type { EditorState } from '~/editor/core/editor_state.ts';
import type { KeyCommand, KeyEventResult } from '~/editor/core/key_command.ts';
import { type Keybinding, parseKeybinding } from './keybinding.ts';

export type { KeyEventResult };

/** Something that the user can do to a document, and the keys that do it. */
export class CommandShortcutEvent implements KeyCommand {
  readonly key: string;
  readonly description: string;
  readonly handler: KeyCommand['handler'];
  #command = '';
  #keybindings: readonly Keybinding[] = [];

  constructor({ key, command, description, handler }: KeyCommand) {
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

  execute(state: EditorState, isHeld = false): KeyEventResult {
    return this.handler(state, isHeld);
  }

  /** The same command, whose keys can change without changing these. */
  copy(): CommandShortcutEvent {
    return new CommandShortcutEvent(this);
  }

  toString(): string {
    return `CommandShortcutEvent(key: ${this.key}, command: ${this.command}, handler: ${this.handler.name})`;
  }
}
