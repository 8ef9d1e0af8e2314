import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { lastWithin } from '~/editor/core/node_iterator.ts';
import { collapsedAt, type Position, type Selection } from '~/editor/core/selection.ts';
import { firstSelectable, isFoldedAway, isSelectable } from '../services/blocks/block_rules.ts';
import { EditorServiceKeys } from '../services/editor_service_keys.ts';
import { CommandShortcutEvent } from '../services/keyboard/command_shortcut_event.ts';
import { select } from './caret_steps.ts';
import { nodeBefore } from './reading_order.ts';

/**
 * The column that the caret keeps on its way over shorter lines. It holds for the very selection that such
 * a move has made: whatever else selects begins a new one.
 */
const columns = new WeakMap<Selection, number>();

/** The column of the moving end, in the window; undefined without a page. */
export const caretColumn = ({ selection, services }: EditorState): number | undefined =>
  selection
    ? (columns.get(selection) ?? services.get(EditorServiceKeys.geometry)?.caretRect(selection.end)?.left)
    : undefined;

/** Selects as an arrow key does that keeps the column. */
export function moveInColumn(state: EditorState, moved: Selection, column: number | undefined): void {
  if (column !== undefined) columns.set(moved, column);
  select(state, moved);
}

/** One line on, as the screen breaks the text. On the last one it stays. */
const toLine = (key: string, command: string, description: string, direction: 'up' | 'down') =>
  new CommandShortcutEvent({
    key,
    command,
    description,
    handler: (state) => {
      const geometry = state.services.get(EditorServiceKeys.geometry);
      const { selection } = state;
      if (!geometry || !selection) return 'ignored';
      const column = caretColumn(state);
      const end = geometry.besideLine(selection.end, direction, column) ?? selection.end;
      const moved = command.startsWith('shift') ? { start: selection.start, end } : collapsedAt(end);
      moveInColumn(state, moved, column);
      return 'handled';
    },
  });

/** To the first or behind the last letter of the document. */
const toEdge = (
  key: string,
  command: string,
  description: string,
  edgeOf: (state: EditorState) => Position | null,
) =>
  new CommandShortcutEvent({
    key,
    command,
    description,
    handler: (state) => {
      const { selection } = state;
      const end = selection && edgeOf(state);
      if (!end) return 'ignored';
      select(state, command.includes('shift') ? { start: selection.start, end } : collapsedAt(end));
      return 'handled';
    },
  });

/** Scrolls to the very edge of the page, so that what stands above or below the text shows too, such as the cover. */
export const scrollToTopCommand = toEdge(
  'scroll to the top of the document',
  'ctrl+home',
  'scroll to top',
  (state) => {
    const scroll = state.services.get(EditorServiceKeys.scrollService);
    scroll?.jumpTo(scroll.minScrollExtent);
    return documentStart(state);
  },
);

export const scrollToBottomCommand = toEdge(
  'scroll to the bottom of the document',
  'ctrl+end',
  'scroll to bottom',
  (state) => {
    const scroll = state.services.get(EditorServiceKeys.scrollService);
    scroll?.jumpTo(scroll.maxScrollExtent);
    return documentEnd(state);
  },
);

export function documentStart(state: EditorState): Position | null {
  const node = firstSelectable(state);
  return node && { path: node.path, offset: 0 };
}

export function documentEnd(state: EditorState): Position | null {
  const node = lastSelectable(state);
  return node && { path: node.path, offset: node.delta?.length ?? 0 };
}

/** The last block of the document that the caret can stand in, and that shows. */
export function lastSelectable(state: EditorState): Node | null {
  const { root } = state.document;
  for (let node = lastWithin(root); node !== root; node = nodeBefore(node)!) {
    if (isSelectable(state, node) && !isFoldedAway(state, node)) return node;
  }
  return null;
}

export const upwardCaretCommands = [
  toLine('move the cursor upward', 'arrow up', 'move cursor up', 'up'),
  toEdge(
    'move cursor to start of file and select all',
    'ctrl+shift+arrow up, ctrl+shift+home',
    'Select all until start of file',
    documentStart,
  ),
  toEdge('move cursor to start of file', 'ctrl+arrow up', 'move cursor to the top', documentStart),
  toLine('move cursor up and select one line', 'shift+arrow up', 'Select upward', 'up'),
];

export const downwardCaretCommands = [
  toLine('move the cursor downward', 'arrow down', 'move cursor down', 'down'),
  toEdge(
    'move cursor to end of file and select all',
    'ctrl+shift+arrow down, ctrl+shift+end',
    'Select all until end of file',
    documentEnd,
  ),
  toEdge('move cursor to end of file', 'ctrl+arrow down', 'move cursor to the bottom', documentEnd),
  toLine('move cursor down and select one line', 'shift+arrow down', 'Select downward', 'down'),
];
