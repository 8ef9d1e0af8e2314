import type { EditorState } from './editor_state.ts';

/** Something that keys do to a document. */
export type KeyCommand = {
  /** Names the command for those who run it or give it other keys. */
  readonly key: string;
  /** The keys that run it, such as "ctrl+y,ctrl+shift+z". */
  readonly command: string;
  readonly description: string;
  /** A key that is held down comes again and again; `isHeld` from the second time on. */
  readonly handler: (state: EditorState, isHeld?: boolean) => KeyEventResult;
};

/**
 * What became of a key: a command took it, it goes on to the next command, or it goes to none of them
 * and to the text field instead.
 */
export type KeyEventResult = 'handled' | 'ignored' | 'skipRemainingHandlers';
