import { attributeOf } from './attributes.ts';
import type { BlockType } from './block_type.ts';
import { Delta } from './delta.ts';
import type { Node } from './node.ts';
import { standsForObject, type TextObject } from './text_object.ts';
import { attributesOf, isInsert } from './text_operation.ts';

/** Every document has one: its topmost block. */
const page: BlockType = {
  type: 'page',
  hasText: false,
  takesChildren: true,
  isFrame: true,
  validate: ({ parent }) => parent === null,
};

/** What an app knows of documents. They may hold other things, which stay as they are. */
export class BlockTypes {
  /** In the app's order. */
  readonly all: readonly BlockType[];
  readonly textObjects: readonly TextObject[];
  readonly #byName: ReadonlyMap<string, BlockType>;

  constructor(types: readonly BlockType[], textObjects: readonly TextObject[] = []) {
    this.all = [page, ...types];
    this.textObjects = textObjects;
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

  /** The cell that the node stands in, or is; null outside of tables. */
  cellOf(node: Node): Node | null {
    for (let at: Node | null = node; at?.parent; at = at.parent) if (this.isCell(at)) return at;
    return null;
  }

  isCell({ parent }: Node): boolean {
    return parent !== null && this.named(parent.type)?.grid !== undefined;
  }

  /** The text as it is read: with words in the place of each thing that stands in it. */
  inWords(text: Delta): Delta {
    if (!text.operations.some((operation) => standsForObject(attributesOf(operation)))) return text;
    const words = new Delta();
    for (const { insert, attributes } of text.operations.filter(isInsert)) {
      const object = this.textObjects.find(({ attribute }) => attributeOf(attributes, attribute) !== null);
      const inPlace = object?.toPlainText(attributeOf(attributes, object.attribute));
      words.insert(inPlace === undefined ? insert : inPlace.repeat(insert.length), attributes);
    }
    return words;
  }
}
