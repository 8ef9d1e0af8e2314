import type { Node } from '~/editor/core/node.ts';

/** Which ends of what was copied lie in the middle of a block. Such an end joins the text that it comes to. */
export type OpenEnds = { readonly start?: boolean | undefined; readonly end?: boolean | undefined };

/** Blocks on their way from one text to another, with all that nobody can see in the blocks themselves. */
export type CopiedBlocks = {
  readonly blocks: readonly Node[];
  readonly openEnds?: OpenEnds;
  /** What other programs get in place of blocks that show something from elsewhere, such as pictures, by its id. */
  readonly inPlaceOf?: ReadonlyMap<string, readonly Node[]>;
  /** The words of what shows something from elsewhere in their texts, such as a page, by its id. */
  readonly wordsFor?: readonly (readonly [shown: string, words: string])[];
  /** Whether only the title of a folded block was selected. Within another text it then stands for its words alone. */
  readonly isTitle?: boolean | undefined;
  /** Their words without the signs of lists, where the plain text has such, for places that take no lists. */
  readonly words?: string | undefined;
  /** A random word, by which the device that has copied them knows them again. */
  readonly mark?: unknown;
};
