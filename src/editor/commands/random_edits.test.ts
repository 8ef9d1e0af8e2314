import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node, NodeJson } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { caretAt, type Position } from '~/editor/core/selection.ts';
import { isFoldedAway, takesChildren } from '../services/blocks/block_rules.ts';
import { editorWith } from '../services/testing/check_edit.ts';
import { blockWith, divider } from '../services/testing/stored_blocks.ts';
import { convertBlockTo } from './convert_block.ts';
import { press, standardDispatcher } from './testing/press_key.ts';

const text = fc.stringMatching(/^[a-z]{0,3}$/);
const flat = fc.oneof(
  text.map((letters) => blockWith('heading', letters, { level: 1 })),
  text.map((letters) => blockWith('quote', letters, {})),
  fc.constant(divider),
);
const nesting = fc.constantFrom('paragraph', 'bulleted_list', 'numbered_list', 'todo_list', 'toggle_list');

/** A few blocks, some with others beneath them. */
const blocks = fc.letrec<{ blocks: NodeJson[] }>((tie) => ({
  blocks: fc.array(
    fc.oneof(
      flat,
      fc
        .tuple(nesting, text, fc.boolean(), fc.oneof({ maxDepth: 3 }, fc.constant([]), tie('blocks')))
        .map(([type, letters, collapsed, children]) =>
          blockWith(type, letters, { checked: false, collapsed }, ...children),
        ),
    ),
    { minLength: 1, maxLength: 4 },
  ),
})).blocks;

const nodesOf = (state: EditorState): Node[] => [...nodesBetween(state.document.root)].slice(1);
const lettersOf = (nodes: readonly Node[]) => nodes.map(({ delta }) => delta?.toPlainText() ?? '').join('');

/** What is folded away, and nobody sees. */
const hiddenIn = (state: EditorState) => nodesOf(state).filter((node) => isFoldedAway(state, node));

/** Any place that one can reach: before, in or behind any of the blocks. */
function anyPlace(state: EditorState, random: number): Position {
  const shown = nodesOf(state).filter((node) => !isFoldedAway(state, node));
  const places = shown.flatMap(({ path, delta }) =>
    Array.from({ length: (delta?.length ?? 1) + 1 }, (_, offset) => ({ path, offset })),
  );
  return places[random % places.length]!;
}

/** Whatever an edit has done: no block has children that it wouldn't show, and one can write on. */
function checkBlocks(state: EditorState): void {
  for (const node of nodesOf(state)) {
    if (node.childAt(0)) expect(takesChildren(state, node.type), `${node.type} with children`).toBe(true);
  }
  for (const { path } of [state.selection!.start, state.selection!.end]) {
    const node = state.getNodeAtPath(path);
    expect(node && !isFoldedAway(state, node), 'one sees what one writes').toBe(true);
  }
}

const ofWholeBlocks = {
  Enter: (state: EditorState) => standardDispatcher(state).enter(),
  Tab: press('Tab'),
  'Shift+Tab': press('Shift+Tab'),
  'Backspace at the start': (state: EditorState) => {
    state.selection = caretAt(state.selection!.start.path);
    if (state.getNodeAtPath(state.selection.start.path)?.delta) press('Backspace')(state);
  },
  'Delete at the end': (state: EditorState) => {
    const { path } = state.selection!.start;
    state.selection = caretAt(path, state.getNodeAtPath(path)?.delta?.length);
    press('Delete')(state);
  },
  'to a heading': (state: EditorState) => convertBlockTo(state, 'heading', { attributes: { level: 2 } }),
  'to a list': (state: EditorState) => convertBlockTo(state, 'bulleted_list'),
};

test('what moves, joins, splits and turns blocks loses no letter', () => {
  const keys = fc.constantFrom(...(Object.keys(ofWholeBlocks) as (keyof typeof ofWholeBlocks)[]));
  const sorted = (state: EditorState) => [...lettersOf(nodesOf(state))].sort().join('');
  fc.assert(
    fc.property(blocks, fc.array(fc.tuple(keys, fc.nat(), fc.nat()), { maxLength: 5 }), (before, steps) => {
      const state = editorWith(before);
      const letters = sorted(state);
      for (const [key, from, to] of steps) {
        const start = anyPlace(state, from);
        state.selection = { start, end: key.startsWith('to') ? anyPlace(state, to) : start };
        const hidden = lettersOf(hiddenIn(state)).length;
        ofWholeBlocks[key](state);
        expect(lettersOf(hiddenIn(state)).length, `${key} hides nothing`).toBeLessThanOrEqual(hidden);
        expect(sorted(state), key).toBe(letters);
        checkBlocks(state);
      }
    }),
    { numRuns: 500 },
  );
});
