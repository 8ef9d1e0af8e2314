import type { Node } from '~/editor/core/node.ts';

/** Which ends of what was copied lie in the middle of a block. Such an end joins the text that it comes to. */
export type OpenEnds = { readonly start?: boolean | undefined; readonly end?: boolean | undefined };

/** Blocks on their way from one text to another, with all that nobody can see in the blocks themselves. */
export type CopiedBlocks = {
  readonly blocks: readonly Node[];
  readonly openEnds?: OpenEnds;
  /** For blocks that show what lies elsewhere, as pictures do: what other programs get of them, by what they show. */
  readonly inPlaceOf?: ReadonlyMap<string, readonly Node[]>;
  /** For what stands in their texts and shows what lies elsewhere, such as a page: its words, by what it shows. */
  readonly wordsFor?: readonly (readonly [shown: string, words: string])[];
  /** Whether only the title of a folded block was selected. Within another text it then stands for its words alone. */
  readonly isTitle?: boolean | undefined;
  /** Their words without the signs of lists, where the plain text has such, for places that take no lists. */
  readonly words?: string | undefined;
  /** A random word, by which the device that has copied them knows them again. */
  readonly mark?: unknown;
};
