import type { Node } from '~/editor/core/node.ts';

/** Which ends of what was copied lie in the middle of a block. Such an end joins the text that it comes to. */
export type OpenEnds = { readonly start?: boolean | undefined; readonly end?: boolean | undefined };

/** Blocks on their way from one text to another, with all that nobody can see in the blocks themselves. */
export type CopiedBlocks = {
  readonly blocks: readonly Node[];
  readonly openEnds?: OpenEnds;
  /** For blocks that show what lies elsewhere: what other programs get of them, by what they show. */
  readonly inPlaceOf?: ReadonlyMap<string, readonly Node[]>;
  /** Their words without the signs of lists, where the plain text has such, for places that take no lists. */
  readonly words?: string | undefined;
  /** A random word, by which the device that has copied them knows them again. */
  readonly mark?: unknown;
};
