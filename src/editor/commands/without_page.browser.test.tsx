/*
 * Runs a list of edits on two editor states with the same blocks, one on screen and one without a
 * page, and expects equal documents after each edit. The test repeats this for each starting
 * selection, with one pair of states per selection. Edits don't build on one another: before each,
 * both states are undone until their undo stacks are empty and get the selection again.
 */
import { expect, test, vi } from 'vitest';
import { blockTypes } from '~/document/blocks/block_types.ts';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, type Selection, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { block, blockWith, bullet, divider, heading, table } from '../services/testing/stored_blocks.ts';
import { convertBlockTo } from './convert_block.ts';
import { standardCommandShortcuts } from './standard_command_shortcuts.ts';
import { EditorOnScreen } from './testing/editor_on_screen.tsx';
import { standardDispatcher } from './testing/press_key.ts';

/**
 * The paths in `places` count into this list, so a block added in front shifts them: [6, 1] is the
 * empty paragraph below 'eight'.
 */
const blocks: readonly NodeJson[] = [
  bullet('one', bullet('-', paragraph('two')), blockWith('todo_list', '', { checked: true })),
  heading('three'),
  block('quote', 'four'),
  divider,
  { type: 'hologram', children: [paragraph('five')] },
  table(['six', '--'], ['seven', '']),
  blockWith('numbered_list', 'eight', { number: 3 }, divider, paragraph('')),
  paragraph('--', paragraph('nine')),
];

/**
 * The last selection runs backwards, from [6] up to [2], across the divider, the hologram and the
 * table.
 */
const places: readonly Selection[] = [
  caretAt([0], 0),
  caretAt([0, 0], 1),
  caretAt([0, 1], 0),
  caretAt([1], 0),
  caretAt([2], 4),
  caretAt([3], 1),
  caretAt([5, 1, 0], 2),
  caretAt([6], 0),
  caretAt([6, 1], 0),
  caretAt([7], 2),
  selectionIn([1], 1, 3),
  { start: { path: [0], offset: 1 }, end: { path: [1], offset: 2 } },
  { start: { path: [6], offset: 2 }, end: { path: [2], offset: 1 } },
];

type Edit = readonly [name: string, edit: (state: EditorState) => unknown];

/**
 * Commands are run through their handlers, without matching a key; typed characters go through the
 * dispatcher instead. The names serve only to tell which edit failed.
 */
const edits: readonly Edit[] = [
  ...[...blockTypes.flatMap(({ commands = [] }) => commands), ...standardCommandShortcuts].map(
    (command): Edit => [command.key, (state) => command.handler(state)],
  ),
  ...['\n', ' ', '-'].map(
    (character): Edit => [`typed ${character}`, (state) => standardDispatcher(state).type(character)],
  ),
  ...blockTypes
    .filter(({ hasText }) => hasText)
    .map(({ type }): Edit => [`to ${type}`, (state) => convertBlockTo(state, type)]),
];

test.each(places)(
  'each command makes the same document with and without a page, at %j',
  async (selection) => {
    vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
    // Two lines of plain text, so that pasting has a line break to deal with.
    const copied = { types: ['text/plain'], getType: async () => ({ text: async () => 'ten\neleven' }) };
    vi.spyOn(navigator.clipboard, 'read').mockResolvedValue([copied as unknown as ClipboardItem]);
    const seen = new EditorOnScreen(blocks);
    const document = documentFromJson({ document: { type: 'page', children: blocks } });
    const unseen = new EditorState(document, { blockTypes });
    const states = [seen.state, unseen];
    for (const [name, edit] of edits) {
      for (const state of states) {
        while (state.undoManager.undoStack.length > 0) state.undoManager.undo();
        // Set after the undoing, so that the edit starts from here whatever undoing has selected.
        state.selection = selection;
        edit(state);
      }
      // The clipboard answers later.
      await new Promise((done) => setTimeout(done));
      // Compares the documents alone; the selections that an edit leaves may differ.
      expect(unseen.document.toJson(), name).toEqual(seen.state.document.toJson());
    }
    seen.close();
    unseen.dispose();
    vi.restoreAllMocks();
  },
);
