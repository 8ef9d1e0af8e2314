import fc from 'fast-check';
import { expect, test } from 'vitest';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node, NodeJson } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { pathEquals } from '~/editor/core/path.ts';
import { caretAt, type Position } from '~/editor/core/selection.ts';
import { takesChildren } from '../services/blocks/block_rules.ts';
import { deleteSelection } from '../services/input/delete_selection.ts';
import { editorWith } from '../services/testing/check_edit.ts';
import { blockWith, divider } from '../services/testing/stored_blocks.ts';
import { convertBlockTo } from './convert_block.ts';
import { press, type } from './testing/press_key.ts';

const text = fc.stringMatching(/^[a-z]{0,3}$/);
const flat = fc.oneof(
  text.map((letters) => blockWith('heading', letters, { level: 1 })),
  text.map((letters) => blockWith('quote', letters, {})),
  fc.constant(divider),
);
const nesting = fc.constantFrom('paragraph', 'bulleted_list', 'numbered_list', 'todo_list');

/** A few blocks, some with others beneath them. */
const blocks = fc.letrec<{ blocks: NodeJson[] }>((tie) => ({
  blocks: fc.array(
    fc.oneof(
      flat,
      fc
        .tuple(nesting, text, fc.oneof({ maxDepth: 3 }, fc.constant([]), tie('blocks')))
        .map(([type, letters, children]) => blockWith(type, letters, { checked: false }, ...children)),
    ),
    { minLength: 1, maxLength: 4 },
  ),
})).blocks;

const nodesOf = (state: EditorState): Node[] => [...nodesBetween(state.document.root)].slice(1);
const lettersOf = (nodes: readonly Node[]) => nodes.map(({ delta }) => delta?.toPlainText() ?? '').join('');

/** Any place of the document: before, in or behind any of its blocks. */
function anyPlace(state: EditorState, random: number): Position {
  const places = nodesOf(state).flatMap(({ path, delta }) =>
    Array.from({ length: (delta?.length ?? 1) + 1 }, (_, offset) => ({ path, offset })),
  );
  return places[random % places.length]!;
}

/** How many letters stand before the place. */
function lettersBefore(state: EditorState, { path, offset }: Position): number {
  const nodes = nodesOf(state);
  const index = nodes.findIndex((node) => pathEquals(node.path, path));
  return lettersOf(nodes.slice(0, index)).length + (nodes[index]!.delta ? offset : 0);
}

/** Whatever an edit has done: no block has children that it wouldn't show, and one can write on. */
function checkBlocks(state: EditorState): void {
  for (const node of nodesOf(state)) {
    if (node.childAt(0)) expect(takesChildren(state, node.type), `${node.type} with children`).toBe(true);
  }
  expect(state.getNodeAtPath(state.selection!.start.path)).not.toBeNull();
  expect(state.getNodeAtPath(state.selection!.end.path)).not.toBeNull();
}

test('all that is selected goes, and nothing else', () => {
  fc.assert(
    fc.property(blocks, fc.nat(), fc.nat(), (before, from, to) => {
      const state = editorWith(before);
      state.selection = { start: anyPlace(state, from), end: anyPlace(state, to) };
      const letters = lettersOf(nodesOf(state));
      const { start, end } = state.selection;
      const [first = 0, last] = [start, end].map((at) => lettersBefore(state, at)).sort((a, b) => a - b);
      deleteSelection(state);
      expect(lettersOf(nodesOf(state))).toBe(letters.slice(0, first) + letters.slice(last));
      checkBlocks(state);
      state.undoManager.undo();
      expect(state.document.root.toJson().children).toEqual(before);
      state.undoManager.dispose();
    }),
    { numRuns: 500 },
  );
});

const ofWholeBlocks = {
  Enter: type('\n'),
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
        ofWholeBlocks[key](state);
        expect(sorted(state), key).toBe(letters);
        checkBlocks(state);
      }
      state.undoManager.dispose();
    }),
    { numRuns: 500 },
  );
});
