/*
 * Moves the view and the caret by a page and keeps to the caret's column. Column and height are
 * read before the jump, and the new position is looked up after it, in the part that is then
 * visible. Where the jump changes nothing, the caret goes to the start or the end of the document
 * instead.
 */
import type { EditorState } from '../core/editor_state.ts';
import { collapsedAt } from '../core/selection.ts';
import { EditorServiceKeys } from '../services/editor_service_keys.ts';
import { CommandShortcutEvent, type KeyEventResult } from '../services/keyboard/command_shortcut_event.ts';
import { roomAroundCaret } from '../services/scroll/scroll_service.ts';
import { caretColumn, documentEnd, documentStart, moveInColumn } from './vertical_caret_commands.ts';

/** Scrolls the text by a page, and moves the caret into the part that is then on the screen. */
const toPage = (key: string, command: string, description: string, direction: 'up' | 'down') =>
  new CommandShortcutEvent({
    key,
    command,
    description,
    handler: (state) => goToPage(state, direction, command.startsWith('shift')),
  });

export const pageCommands = [
  toPage('scroll one page up', 'page up', 'scroll page up', 'up'),
  toPage('scroll one page down', 'page down', 'scroll page down', 'down'),
  toPage('scroll one page up and select', 'shift+page up', 'Select one page up', 'up'),
  toPage('scroll one page down and select', 'shift+page down', 'Select one page down', 'down'),
];

function goToPage(state: EditorState, direction: 'up' | 'down', stretches: boolean): KeyEventResult {
  const { selection, services } = state;
  const scroll = services.get(EditorServiceKeys.scrollService);
  const geometry = services.get(EditorServiceKeys.geometry);
  // A page height of 0 counts as none, and the key is then left to others.
  if (!scroll?.onePageHeight || !geometry || !selection) return 'ignored';
  const column = caretColumn(state);
  const y = geometry.caretRect(selection.end)?.top ?? 0;
  const before = scroll.dy;
  // Without an animation, so that the next press starts from the new place.
  scroll.jumpTo(before + (direction === 'up' ? -1 : 1) * scroll.onePageHeight);
  const { top, bottom } = scroll.visiblePart;
  // The caret keeps its height if that is in sight, and is otherwise brought in from the border.
  // With a room of 20 and a visible part from 800 to 1400, a caret at 300 goes to 820.
  const inSight = Math.max(top + roomAroundCaret, Math.min(y, bottom - roomAroundCaret));
  const edge = direction === 'up' ? documentStart : documentEnd;
  const end = scroll.dy === before ? edge(state) : geometry.positionAt({ x: column ?? 0, y: inSight });
  if (end) moveInColumn(state, stretches ? { start: selection.start, end } : collapsedAt(end), column);
  return 'handled';
}
