/*
 * Applies random inserts and removals both to a real document and to a small model in memory, then
 * compares how the two are shown. The model follows the same rules with plain lists of ids.
 */
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { insert, remove, TestDocument } from './testing/test_document.ts';

/** The plain truth: each block's children, in order. */
class Model {
  readonly #children = new Map<string, string[]>();
  readonly #page: string;

  constructor(page: string) {
    this.#page = page;
    this.#children.set(page, []);
  }

  remove(id: string): void {
    // `remove` replaces lists by filtered ones and never changes them in place, so this loop isn't
    // disturbed by its own calls.
    for (const child of this.#children.get(id) ?? []) this.remove(child);
    this.#children.delete(id);
    for (const [parent, children] of this.#children) {
      this.#children.set(
        parent,
        children.filter((child) => child !== id),
      );
    }
  }

  insert(id: string, parentId: string, previousId: string): void {
    // Takes all children along. A parent that lay within the block is therefore gone in the next
    // line.
    this.remove(id);
    const siblings = this.#children.get(parentId);
    // An unknown `previousId` gives -1 + 1 = 0, the same as for a first place. `isKnown` tells the
    // two apart.
    const index = previousId && siblings ? siblings.indexOf(previousId) + 1 : 0;
    const isKnown = siblings && (index > 0 || !previousId);
    // `splice` limits an infinite index to the length, so the block goes last.
    (siblings ?? this.#children.get(this.#page)!).splice(isKnown ? index : Number.POSITIVE_INFINITY, 0, id);
    this.#children.set(id, []);
  }

  shown(id = this.#page): string {
    const children = this.#children.get(id)!.map((child) => this.shown(child));
    if (id === this.#page) return children.join(' ');
    return children.length > 0 ? `${id}(${children.join(' ')})` : id;
  }
}

/**
 * Only ten ids for up to 60 actions, so that they often meet blocks that exist already or are
 * gone.
 */
const block = fc.constantFrom(...'abcdefghij');
const actions = fc.array(
  fc.record({
    id: block,
    parent: fc.option(block, { nil: undefined }),
    previous: fc.option(block, { nil: '' }),
    isRemoval: fc.nat(4).map((chance) => chance === 0),
  }),
  { minLength: 20, maxLength: 60 },
);

test('any steps leave a sound document with every block in its place', async () => {
  await fc.assert(
    fc.asyncProperty(actions, async (chosen) => {
      const document = await TestDocument.open();
      const { pageId } = await document.read();
      const model = new Model(pageId);
      for (const { id, parent = pageId, previous, isRemoval } of chosen) {
        if (isRemoval) model.remove(id);
        else model.insert(id, parent, previous);
      }
      await document.apply(
        ...chosen.map(({ id, parent = pageId, previous, isRemoval }) =>
          isRemoval ? remove(id) : insert(id, parent, previous),
        ),
      );
      expect(await document.shown()).toBe(model.shown());
      await document.core.core.stop();
    }),
    { numRuns: 50 },
  );
});
