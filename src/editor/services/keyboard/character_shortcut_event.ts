import type { EditorState } from '~/editor/core/editor_state.ts';

/** Something that happens when one character is typed, in place of the character or not at all. */
export type CharacterShortcutEvent = {
  /** Names it for those who look for it in a list. */
  readonly key: string;
  /** Left out, it is asked about every character. */
  readonly character?: string;
  /** Whether it took the character, which is then not typed. */
  readonly handler: (state: EditorState, character: string) => boolean;
};
