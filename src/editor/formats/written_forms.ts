import type { WrittenForms } from '~/editor/core/block_type.ts';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { Node } from '~/editor/core/node.ts';

/** How the block is written, as its record says. */
export const formsOf = (types: BlockTypes, { type }: Node): WrittenForms => types.named(type) ?? {};
