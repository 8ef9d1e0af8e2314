import type { BlockType } from './block_type.ts';
import type { Node } from './node.ts';

/** Every document has one: its topmost block. */
const page: BlockType = { type: 'page', hasText: false, takesChildren: true, isFrame: true };

/** The kinds of block that an app knows. A document may hold others, which stay as they are. */
export class BlockTypes {
  /** In the app's order. */
  readonly all: readonly BlockType[];
  readonly #byName: ReadonlyMap<string, BlockType>;

  constructor(types: readonly BlockType[]) {
    this.all = [page, ...types];
    this.#byName = new Map(this.all.map((type) => [type.type, type]));
  }

  named(type: string): BlockType | null {
    return this.#byName.get(type) ?? null;
  }

  /** The record of this very block; null also for one that isn't whole. */
  of(node: Node): BlockType | null {
    const type = this.named(node.type);
    const isWhole = type && (!type.hasText || node.delta !== null) && (type.validate?.(node) ?? true);
    return isWhole ? type : null;
  }
}
