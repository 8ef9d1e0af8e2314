/*
 * Checks cutting and pasting on random pages, comparing whole documents or their lines before and
 * after. Each property opens an editor on a generated page, selects something, takes the content
 * before cutting it, and pastes that same content. The first pastes into the state that did the
 * cut and then undoes both steps. The other two paste into a second editor opened from plain JSON,
 * so that nothing the first state remembers can help.
 */
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { blockTypes } from '~/document/blocks/block_types.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { caretAt, isCollapsed, type Position, position } from '~/editor/core/selection.ts';
import { undoCommand } from '~/editor/core/undo_commands.ts';
import { isFolded, isFoldedAway, isSelectable } from '../blocks/block_rules.ts';
import { endOf } from '../geometry/block_edges.ts';
import { editorWith } from '../testing/check_edit.ts';
import { blockWith, divider, heading, table } from '../testing/stored_blocks.ts';
import { copiedContent } from './copy_selection.ts';
import { pasteContent } from './paste_content.ts';
import { cutOut } from './put_back.ts';

/**
 * May be empty, so that selections also begin and end in blocks without a letter.
 */
const text = fc.stringMatching(/^[a-z]{0,3}$/);
const items = ['paragraph', 'bulleted_list', 'numbered_list', 'todo_list', 'toggle_list'];
/** Whatever else a page can have, and what only a later version knows. */
const others = blockTypes.filter(({ type, grid }) => !grid && type !== 'table/cell' && !items.includes(type));
const textless = fc.constantFrom<NodeJson>(
  { type: 'new', data: { x: 1 } },
  ...others.filter(({ hasText }) => !hasText).map(({ type }) => ({ type, data: { url: 'https://x.de/a' } })),
);
/**
 * Comes first in the oneof below, which falls back to its first choice at maxDepth. It therefore
 * must not hold blocks itself, or the pages would never stop nesting. Code gets its letters twice,
 * as in "ab\nab", so that a selection can start or end on either side of a line break within one
 * text.
 */
const plain = fc
  .tuple(fc.constantFrom(...others.filter(({ hasText }) => hasText)), text)
  .map(([{ type }, letters]) =>
    blockWith(type, type === 'code' ? `${letters}\n${letters}` : letters, { level: 1 }),
  );

/** Pages with blocks of all kinds, some beneath others, some folded away, and tables of which some hold tables. */
const { blocks } = fc.letrec<{ blocks: NodeJson[] }>((tie) => ({
  blocks: fc.array(
    fc.oneof(
      { maxDepth: 3 },
      plain,
      textless,
      fc
        .tuple(fc.constantFrom(...items), text, fc.boolean(), tie('blocks'))
        .map(([type, letters, collapsed, children]) =>
          blockWith(type, letters, { checked: true, collapsed }, ...children),
        ),
      fc.array(tie('blocks'), { minLength: 4, maxLength: 4 }).map((cells) => {
        // Two rows of two cells, which is why exactly four lists of blocks are drawn: each
        // replaces the children of the cell with the same index.
        const plainTable = table(['', ''], ['', '']);
        return {
          ...plainTable,
          children: plainTable.children!.map((cell, index) => ({ ...cell, children: cells[index]! })),
        };
      }),
    ),
    { minLength: 1, maxLength: 4 },
  ),
}));

const pageOf = (state: EditorState) => state.document.toJson();

/** Each place that the caret can reach. */
function placesIn(state: EditorState): Position[] {
  const nodes = [...nodesBetween(state.document.root)].filter(
    (node) => isSelectable(state, node) && !isFoldedAway(state, node),
  );
  // A text of three letters has four offsets, 0 to 3. A block without text counts as one long,
  // which gives it 0 and 1, the places before and behind it.
  return nodes.flatMap(({ path, delta }) =>
    Array.from({ length: (delta?.length ?? 1) + 1 }, (_, offset) => ({ path, offset })),
  );
}

test('what is cut and put straight back makes the page what it was, from any place to any other', async () => {
  await fc.assert(
    fc.asyncProperty(blocks, fc.nat(), fc.nat(), async (before, from, to) => {
      const state = editorWith(before);
      const places = placesIn(state);
      // The remainder turns any number into a valid index: with 5 places, 12 picks the one at
      // index 2. The end may lie before the start, so backward selections are tried too.
      const selection = { start: places[from % places.length]!, end: places[to % places.length]! };
      if (isCollapsed(selection)) return;
      state.selection = selection;
      const page = pageOf(state);
      // Has to be taken before the cut, while the selection still covers the blocks.
      const content = copiedContent(state)!;
      cutOut(state, content);
      const cut = pageOf(state);
      await pasteContent(state, content);
      expect(pageOf(state)).toEqual(page);
      // The first undo takes back only the paste and the second only the cut, so each must be a
      // single step in the history.
      undoCommand.handler(state);
      expect(pageOf(state)).toEqual(cut);
      undoCommand.handler(state);
      expect(pageOf(state)).toEqual(page);
    }),
    { numRuns: 1000 },
  );
});

test('what comes back later, when only the clipboard knows it, is neither torn nor joined to anything else', async () => {
  const letters = fc.stringMatching(/^[a-z]{1,3}$/);
  const leaf = fc.oneof(
    fc
      .tuple(fc.constantFrom(...items, 'quote'), letters)
      .map(([type, words]) => blockWith(type, words, { checked: true })),
    fc.constant(divider),
  );
  const item = fc
    .tuple(fc.constantFrom(...items), letters, fc.array(leaf, { maxLength: 3 }))
    .map(([type, words, below]) => blockWith(type, words, { checked: true }, ...below));
  // Sorted, and without depth or attributes: blocks may come back in another order or nesting
  // here, but a text torn in two or joined to its neighbour changes the list.
  const linesOf = (state: EditorState) =>
    [...nodesBetween(state.document.root)].map(({ type, delta }) => `${type} ${delta?.toPlainText()}`).sort();

  await fc.assert(
    fc.asyncProperty(
      fc.array(fc.oneof(item, leaf), { minLength: 1, maxLength: 4 }),
      fc.nat(),
      fc.nat(),
      async (before, from, to) => {
        const state = editorWith(before);
        const places = placesIn(state);
        const selection = { start: places[from % places.length]!, end: places[to % places.length]! };
        // Unlike a plain return, this discards the run and draws another, so the number of real
        // checks stays the same.
        fc.pre(!isCollapsed(selection));
        state.selection = selection;
        const lines = linesOf(state);
        const content = copiedContent(state)!;
        cutOut(state, content);
        // The selection left by the cut is carried over, so the paste happens where the content
        // was taken out.
        const opened = editorWith(pageOf(state).document.children!, state.selection);
        await pasteContent(opened, content);
        expect(linesOf(opened)).toEqual(lines);
      },
    ),
    { numRuns: 1000 },
  );
});

test('blocks that are cut and pasted elsewhere have moved: none too many, too few or of another kind', async () => {
  const letters = fc.stringMatching(/^[a-z]{1,3}$/);
  const leaf = fc.tuple(fc.constantFrom(...items, 'quote', 'callout'), letters);
  const item = fc
    .tuple(fc.constantFrom(...items), letters, fc.boolean(), fc.array(leaf, { maxLength: 2 }))
    .map(([type, words, collapsed, below]) =>
      blockWith(
        type,
        words,
        { collapsed, checked: true },
        ...below.map(([kind, inner]) => blockWith(kind, inner, { checked: true })),
      ),
    );
  // At least three blocks, so that those cut always have a neighbour on both sides.
  const pages = fc.array(
    fc.oneof(
      item,
      letters.map((words) => heading(words)),
      fc.constantFrom<NodeJson>(divider, { type: 'math_equation', data: { formula: 'a' } }),
      letters.map((words) => table([words, ''])),
      letters.map((words) => table([''], [words])),
    ),
    { minLength: 3, maxLength: 6 },
  );
  const ways = fc.constantFrom('to the next', 'from the one before');

  await fc.assert(
    fc.asyncProperty(
      pages,
      ways,
      fc.nat(),
      fc.nat(),
      fc.nat(),
      fc.boolean(),
      async (before, way, ...random) => {
        const state = editorWith(before);
        const [from, count, to, atStart] = random;
        // In a table, the first place is in the first block of its first cell.
        const firstPlace = (index: number) =>
          position(before[index]!.type === 'table' ? [index, 0, 0] : [index]);
        const lastPlace = (index: number) => {
          let node = state.getNodeAtPath([index])!;
          // Goes down to the last block that can be seen: the children of a folded one are out of
          // reach.
          while (node.childAt(0) && !isFolded(state, node)) node = node.children.at(-1)!;
          return endOf(node);
        };
        // Whole blocks with a line break: that behind them, or that before them.
        const first = 1 + (from % (before.length - 2));
        // The end is exclusive and always the index of a block that stays. With 5 blocks, first is
        // 1 to 3; for first 1 the end is 2 to 4, and for first 3 it can only be 4.
        const end = first + 1 + (count % (before.length - 1 - first));
        // The selection reaches into this neighbour, which needs a text for that; next to a
        // divider, an equation or a table the run is discarded.
        fc.pre(state.getNodeAtPath([way === 'to the next' ? end : first - 1])!.delta !== null);
        state.selection =
          way === 'to the next'
            ? { start: firstPlace(first), end: position([end]) }
            : { start: lastPlace(first - 1), end: lastPlace(end - 1) };
        const content = copiedContent(state)!;
        cutOut(state, content);
        // Worked out from the generated blocks alone, not from the editor. Both neighbours have to
        // stay unchanged, with no empty line between them.
        const left = before.toSpliced(first, end - first);
        expect(pageOf(state).document.children).toEqual(left);

        // The page has been opened anew: only the clipboard knows what was cut.
        const opened = editorWith(left);
        const target = to % left.length;
        const place = opened.getNodeAtPath([target])!;
        fc.pre(place.type !== 'table');
        opened.selection = caretAt([target], atStart ? 0 : (place.delta?.length ?? 1));
        await pasteContent(opened, content);
        // Only at the start of a text do the blocks go before the target. Behind a block without
        // text, or at the end of a text, they follow the target and all its children, hence the
        // index on the top level.
        const isBefore = atStart && place.delta !== null;
        const index = isBefore ? target : target + 1;
        const moved = before.slice(first, end);
        // Below a table there is always a line to write in.
        const isLineMissing = moved.at(-1)!.type === 'table' && !left[index]?.data?.delta;
        // The block at this index in what was left comes to stand right below the table. At the
        // end of the page there is none: with 2 blocks left and the second as target, the index is
        // 2, so an empty paragraph is expected as well.
        if (isLineMissing) moved.push(blockWith('paragraph', '', {}));
        const after = left.toSpliced(index, 0, ...moved);
        expect(pageOf(opened).document.children).toEqual(after);
      },
    ),
    { numRuns: 1000 },
  );
});
