/*
 * Tries random edits on random pages and checks rules that hold whatever the page looks like: no
 * letter is lost, words keep the kind of their block, folded content stays as it is, and undo and
 * redo lead through the same pages. Each test builds a page, picks reachable places by number,
 * sets the selection and runs edits from one of the tables by name. What must stay is written down
 * before an edit and compared after it. The tables share their edits, and the last test runs all
 * of them.
 */
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node, NodeJson } from '~/editor/core/node.ts';
import { isEmptyLine } from '~/editor/core/node_builders.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { caretAt, type Position } from '~/editor/core/selection.ts';
import { isFolded, isFoldedAway, takesChildren } from '../services/blocks/block_rules.ts';
import { applyTyping } from '../services/input/typing.ts';
import { editorWith } from '../services/testing/check_edit.ts';
import { blockWith, divider } from '../services/testing/stored_blocks.ts';
import { convertBlockTo } from './convert_block.ts';
import { selectedLines } from './selected_lines.ts';
import { press, standardDispatcher } from './testing/press_key.ts';
import { formatDelta } from './text_formats.ts';

/**
 * The empty string is among these, so that blocks without words, which several edits treat apart,
 * come up too.
 */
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
        .map(([type, letters, isOn, children]) =>
          blockWith(type, letters, { checked: isOn, collapsed: isOn }, ...children),
        ),
    ),
    { minLength: 1, maxLength: 4 },
  ),
})).blocks;

/**
 * The walk begins with the root itself, which is no block of the page and is dropped.
 */
const nodesOf = (state: EditorState): Node[] => [...nodesBetween(state.document.root)].slice(1);
const lettersOf = (nodes: readonly Node[]) => nodes.map(({ delta }) => delta?.toPlainText() ?? '').join('');

/** The same blocks with letters of which no two are alike. */
function withOwnLetters(all: readonly NodeJson[], next = { letter: 0x4e00 }): NodeJson[] {
  // The counter is one object handed down to the children, so it goes on through the whole tree:
  // "ab" with a child "c" gets the codes 0x4e00, 0x4e01 and 0x4e02. All of them lie above 'Z',
  // which later tells them apart from the capitals that an edit types.
  const own = (text: string) => text.replace(/./g, () => String.fromCharCode(next.letter++));
  return all.map(({ data, children, ...block }) => ({
    ...block,
    ...(data && {
      data: {
        ...data,
        delta: (data.delta as { insert: string }[]).map((run) => ({ insert: own(run.insert) })),
      },
    }),
    ...(children && { children: withOwnLetters(children, next) }),
  }));
}

/** The type, the tick and the level of the block in which each letter stands. */
const saidOf = (state: EditorState): ReadonlyMap<string, string> =>
  new Map(
    nodesOf(state).flatMap(({ type, attributes: { checked, level }, delta }) =>
      [...(delta?.toPlainText() ?? '')].map((letter) => [letter, JSON.stringify({ type, checked, level })]),
    ),
  );

/**
 * Texts and not paths are compared, because moving blocks changes their paths.
 */
const textsAtEnds = ({ selection, document }: EditorState) =>
  [selection!.start, selection!.end].map(({ path }) => document.nodeAtPath(path)?.delta?.toPlainText());

/** What is folded away, and nobody sees. */
const hiddenIn = (state: EditorState) => nodesOf(state).filter((node) => isFoldedAway(state, node));

/** Any place that one can reach: before, in or behind any of the blocks. */
function anyPlace(state: EditorState, random: number): Position {
  // A block of two letters offers the offsets 0 to 2, one without a delta 0 and 1. The random
  // number is wrapped around the count of places, so that whatever number is drawn names one of
  // them.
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
  // This needs a selection, so an edit, an undo and a redo all have to leave one behind.
  for (const { path } of [state.selection!.start, state.selection!.end]) {
    const node = state.getNodeAtPath(path);
    expect(node && !isFoldedAway(state, node), 'one sees what one writes').toBe(true);
  }
}

/**
 * The names matter to the first test: those that begin with "to" or contain "Tab" are tried with a
 * selection that may span blocks, the others with a caret.
 */
const ofWholeBlocks = {
  Enter: (state: EditorState) => standardDispatcher(state).enter(),
  Tab: press('Tab'),
  'Shift+Tab': press('Shift+Tab'),
  'Backspace at the start': (state: EditorState) => {
    state.selection = caretAt(state.selection!.start.path);
    // Without a delta there is no start of a text to press at, and the step passes without an
    // edit.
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
  // Sorted, since the order of the letters may change; what shows is a letter that is lost,
  // doubled or replaced.
  const sorted = (state: EditorState) => [...lettersOf(nodesOf(state))].sort().join('');
  fc.assert(
    fc.property(blocks, fc.array(fc.tuple(keys, fc.nat(), fc.nat()), { maxLength: 5 }), (before, steps) => {
      const state = editorWith(before);
      const letters = sorted(state);
      for (const [key, from, to] of steps) {
        const start = anyPlace(state, from);
        state.selection = { start, end: /^to|Tab/.test(key) ? anyPlace(state, to) : start };
        const selected = textsAtEnds(state);
        // Counted before the edit: letters may come out of a fold, but no more of them may be
        // folded away than before.
        const hidden = lettersOf(hiddenIn(state)).length;
        ofWholeBlocks[key](state);
        expect(lettersOf(hiddenIn(state)).length, `${key} hides nothing`).toBeLessThanOrEqual(hidden);
        expect(sorted(state), key).toBe(letters);
        checkBlocks(state);
        if (key.includes('Tab')) expect(textsAtEnds(state), 'the same is selected').toEqual(selected);
      }
    }),
    { numRuns: 500 },
  );
});

/** Each with the letters whose block may get another type, tick or level. */
const ofWords: Readonly<
  Record<string, readonly [edit: (state: EditorState) => void, lost: (place: Place) => string]>
> = {
  Enter: [ofWholeBlocks.Enter, ({ behind }) => behind],
  'Backspace at the start': [
    ofWholeBlocks['Backspace at the start'],
    ({ state, node, above }) => {
      // The block seen above may be a parent or the last block within a sibling, so a list item
      // can be in a list without having a sibling before it.
      const { backspaceMakesParagraph, isListItem, newItem } = state.blockTypes.named(node.type)!;
      const isInList = isListItem && above && state.blockTypes.named(above.type)?.isListItem;
      // For the first block of the page, above is undefined and previous is null, so the strict
      // comparison fails and the empty line is not asked for.
      const isBelowLine = !newItem && above === node.previous && isEmptyLine(above);
      const isFirst = backspaceMakesParagraph && !isInList && !isBelowLine;
      // The letters may change their block's kind in three cases: the block becomes a paragraph,
      // it meets a line above that has text, or the block above hides something. An empty string
      // means that the block must come through as it is, as when the line above is empty and hides
      // nothing.
      return isFirst || above?.delta?.length || hidesSome(state, above) ? lettersOf([node]) : '';
    },
  ],
  'Delete at the end': [
    ofWholeBlocks['Delete at the end'],
    ({ state, node, below }) =>
      below && (node.delta?.length || hidesSome(state, node)) ? lettersOf([below]) : '',
  ],
  'several lines': [
    (state) => {
      // The line is cut at the caret, so only what was behind it may land in another kind of
      // block. A and B are new and take no part in the comparison.
      const { offset } = state.selection!.start;
      applyTyping(state, standardDispatcher(state), { start: offset, end: offset, text: 'A\nB\n' });
    },
    ({ behind }) => behind,
  ],
  'to tasks': [
    (state) => convertBlockTo(state, 'todo_list', { attributes: { checked: false } }),
    ({ selected }) => {
      // Blocks that are tasks already must keep their tick as long as there are others to turn; if
      // all are tasks, each of them may change.
      const others = selected.filter(({ type }) => type !== 'todo_list');
      return lettersOf(others.length > 0 ? others : selected);
    },
  ],
};

type Place = {
  readonly state: EditorState;
  /** All selected texts: only what turns blocks is tried with several. */
  readonly selected: readonly Node[];
  readonly node: Node;
  /** The letters that an edit cuts off from those before the caret. */
  readonly behind: string;
  /** The blocks that one sees around it. */
  readonly above: Node | undefined;
  readonly below: Node | undefined;
};

/**
 * A fold with nothing beneath it hides nothing, so both conditions count.
 */
const hidesSome = (state: EditorState, node: Node | undefined): boolean =>
  node !== undefined && isFolded(state, node) && node.childAt(0) !== null;

/**
 * This reads the selection besides the given place, so the selection has to be set first, and the
 * call has to come before the edit changes the blocks.
 */
function placeOf(state: EditorState, { path, offset }: Position): Place {
  const node = state.getNodeAtPath(path)!;
  const seen = nodesOf(state).filter((one) => !isFoldedAway(state, one));
  const at = seen.indexOf(node);
  // At offset 0 the whole text moves on with its type, so no letter is excused. In "abc" with the
  // caret at 1, "bc" is.
  const behind = offset > 0 ? lettersOf([node]).slice(offset) : '';
  const selected = selectedLines(state).filter(({ delta }) => delta);
  // At either end of the page the index runs out, and the neighbour is undefined.
  return { state, selected, node, behind, above: seen[at - 1], below: seen[at + 1] };
}

test('a tick, a level and the kind of a block stay with its words', () => {
  const edits = fc.constantFrom(...Object.keys(ofWords));
  fc.assert(
    fc.property(blocks, fc.array(fc.tuple(edits, fc.nat(), fc.nat()), { maxLength: 4 }), (before, steps) => {
      const state = editorWith(withOwnLetters(before));
      for (const [key, at, to] of steps) {
        const place = anyPlace(state, at);
        state.selection = { start: place, end: key === 'to tasks' ? anyPlace(state, to) : place };
        const [edit, lostBy] = ofWords[key]!;
        const lost = lostBy(placeOf(state, place));
        // Letters up to 'Z' were typed by earlier steps and may occur several times, which a map
        // with one entry for each letter can't tell apart.
        const kept = [...saidOf(state)].filter(([letter]) => letter > 'Z' && !lost.includes(letter));
        edit(state);
        const said = saidOf(state);
        // A letter that is gone has no entry, gives undefined and fails too, so this also finds
        // lost text.
        expect(
          kept.map(([letter]) => [letter, said.get(letter)]),
          key,
        ).toEqual(kept);
      }
    }),
    { numRuns: 1000 },
  );
});

const ofSelections: Readonly<Record<string, (state: EditorState) => void>> = {
  bold: press('Control+b'),
  centered: press('Control+Shift+e'),
  colors: (state) => formatDelta(state, { font_color: '#ff0000' }),
  indented: press('Tab'),
  outdented: press('Shift+Tab'),
  'a heading': ofWholeBlocks['to a heading'],
  'a list': ofWholeBlocks['to a list'],
};

test('what is folded away between selected lines stays as it is', () => {
  fc.assert(
    fc.property(
      blocks,
      fc.constantFrom(...Object.keys(ofSelections)),
      fc.nat(),
      fc.nat(),
      (before, key, from, to) => {
        const state = editorWith(withOwnLetters(before));
        // Paths are left out, as an indented block takes its hidden children to another place.
        const contents = (nodes: readonly Node[]) =>
          nodes.map(({ type, attributes, delta }) => ({ type, attributes, delta: delta?.toJson() }));
        const hidden = contents(hiddenIn(state));
        state.selection = { start: anyPlace(state, from), end: anyPlace(state, to) };
        ofSelections[key]!(state);
        // Each hidden block has to be found somewhere in the result, in any order; the blocks that
        // were visible may differ.
        expect(contents(nodesOf(state)), key).toEqual(expect.arrayContaining(hidden));
      },
    ),
    { numRuns: 500 },
  );
});

test('whatever was done is undone to the beginning, and done again to the end', () => {
  const edits: Readonly<Record<string, (state: EditorState) => void>> = {
    ...ofWholeBlocks,
    ...ofSelections,
    ...Object.fromEntries(Object.entries(ofWords).map(([key, [edit]]) => [key, edit])),
  };
  const keys = fc.constantFrom(...Object.keys(edits));
  const pageOf = ({ document }: EditorState) => document.toJson();
  fc.assert(
    fc.property(blocks, fc.array(fc.tuple(keys, fc.nat(), fc.nat()), { maxLength: 8 }), (before, steps) => {
      const state = editorWith(before);
      const { undoManager } = state;
      const seen = [pageOf(state)];
      for (const [key, from, to] of steps) {
        const start = anyPlace(state, from);
        // Edits from ofWords get a caret here, the rest a selection that may span blocks and run
        // backwards.
        state.selection = { start, end: key in ofWords ? start : anyPlace(state, to) };
        const count = undoManager.undoStack.length;
        edits[key]!(state);
        // Ends the current undo step, so that the next edit can't be merged into it.
        undoManager.seal();
        // An edit that changed nothing adds no step, and so no page. At most one page is kept for
        // an edit, so a single undo has to take all of it back.
        if (undoManager.undoStack.length > count) seen.push(pageOf(state));
      }
      // With the pages 0, 1 and 2, undoing has to show 1 and then 0, redoing 1 and then 2. As
      // slice makes a copy, reverse leaves the order of seen alone for the second loop.
      for (const page of seen.slice(0, -1).reverse()) {
        undoManager.undo();
        expect(pageOf(state)).toEqual(page);
        checkBlocks(state);
      }
      for (const page of seen.slice(1)) {
        undoManager.redo();
        expect(pageOf(state)).toEqual(page);
        checkBlocks(state);
      }
    }),
    { numRuns: 500 },
  );
});
