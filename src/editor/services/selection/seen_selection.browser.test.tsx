/*
 * Checks over 200 random selections that three views of a selection agree letter for letter: what
 * the drawn rectangles cover, what a deletion takes away, and what the copied blocks hold. The
 * blocks mix plain text, nesting, a divider and a table within a table. As the letters are unique,
 * a sorted list of them is enough to compare places. The deletion works on a trial, while the next
 * rounds go on with the nodes gathered at the start.
 */
import { afterEach, expect, test } from 'vitest';
import { seeded } from '~/base/testing/chance.ts';
import type { Node, NodeJson } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { trialOf } from '~/editor/core/one_transaction.ts';
import type { Position, Selection } from '~/editor/core/selection.ts';
import { selectedBlocks } from '../clipboard/selected_blocks.ts';
import { deleteSelection } from '../input/delete_selection.ts';
import { showEditor } from '../testing/show_editor.tsx';
import { block, bullet, divider, heading, table } from '../testing/stored_blocks.ts';

let editor: ReturnType<typeof showEditor>;
afterEach(() => editor.close());

/** No letter comes twice. */
function someBlocks(): NodeJson[] {
  // Shared by all calls of `words`, so that both grids and the other blocks draw from one
  // sequence.
  let letter = 0;
  const words = (length: number) =>
    Array.from({ length }, () => String.fromCharCode(0x4e00 + letter++)).join('');
  const grid = () => table(...[0, 1, 2].map(() => [0, 1, 2].map((row) => words(row + 1))));
  const within = grid();
  // The first cell's own words are replaced below, so their letter appears nowhere in the
  // document.
  const [first, ...others] = within.children!;
  return [
    heading(words(3)),
    grid(),
    bullet(words(2), bullet(words(3)), divider),
    { ...within, children: [{ ...first!, children: [block('paragraph', words(2)), grid()] }, ...others] },
    block('paragraph', words(30)),
  ];
}

/** The letters on the page that the boxes cover. */
function lettersIn(boxes: readonly DOMRect[]): string[] {
  const letters: string[] = [];
  const texts = document.createTreeWalker(document.querySelector('article')!, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  for (let text = texts.nextNode() as Text | null; text; text = texts.nextNode() as Text | null) {
    for (let at = 0; at < text.length; at++) {
      range.setStart(text, at);
      range.setEnd(text, at + 1);
      const { left, top, width, height } = range.getBoundingClientRect();
      const [x, y] = [left + width / 2, top + height / 2];
      // A letter counts by its centre: a box that merely touches its edge does not cover it.
      if (boxes.some((box) => box.left < x && x < box.right && box.top < y && y < box.bottom))
        letters.push(text.data[at]!);
    }
  }
  return letters.sort();
}

const lettersOf = (nodes: Iterable<Node>) =>
  [...nodes].flatMap(({ delta }) => [...(delta?.toPlainText() ?? '')]).sort();

test('whatever is selected, Delete takes and a copy holds what one sees as selected', () => {
  const chance = seeded();
  const random = (below: number) => Math.floor(chance() * below);
  editor = showEditor(someBlocks());
  const { state, geometry } = editor;
  const all = [...nodesBetween(state.document.root)].filter(({ type }) => !/table|page/.test(type));
  const anyPlace = (): Position => {
    const { path, delta } = all[random(all.length)]!;
    // The offset may equal the length, behind the last letter. A block without a delta has the
    // offsets 0 and 1.
    return { path, offset: random((delta?.length ?? 1) + 1) };
  };
  for (let round = 0; round < 200; round++) {
    // The two ends are drawn independently, so the selection may also run backward or be empty.
    const selection: Selection = { start: anyPlace(), end: anyPlace() };
    const seen = lettersIn(geometry.selectionRects(selection));
    const trial = trialOf(state);
    deleteSelection(trial, selection);
    const left = new Set(lettersOf(nodesBetween(trial.document.root)));
    const taken = lettersOf(all).filter((letter) => !left.has(letter));
    const copied = selectedBlocks(state, selection).blocks.flatMap((copy) => [...nodesBetween(copy)]);
    expect({ taken, copied: lettersOf(copied) }, JSON.stringify(selection)).toEqual({
      taken: seen,
      copied: seen,
    });
  }
});
