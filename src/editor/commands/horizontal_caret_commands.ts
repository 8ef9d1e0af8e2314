import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import type { Position } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '../services/editor_service_keys.ts';
import { endOf, startOf } from '../services/geometry/block_edges.ts';
import { CommandShortcutEvent, type KeyEventResult } from '../services/keyboard/command_shortcut_event.ts';
import { moveCaret, type Step, select, stepFrom } from './caret_steps.ts';
import type { Side } from './word_steps.ts';

/** Which way the key points on the screen, and whether it stretches the selection instead of moving the caret. */
type Move = { readonly side: Side; readonly step: Step; readonly stretches?: true };

const moves: readonly (readonly [key: string, command: string, description: string, Move])[] = [
  [
    'move the cursor backward one character',
    'arrow left',
    'move cursor left',
    { side: 'left', step: 'character' },
  ],
  [
    'move the cursor at the start of line',
    'home',
    'move cursor to start of line',
    { side: 'left', step: 'line' },
  ],
  [
    'move the cursor to the left word',
    'ctrl+arrow left',
    'move cursor to word on the left',
    { side: 'left', step: 'wordWithBlanks' },
  ],
  [
    'move the cursor left select',
    'shift+arrow left',
    'Select left',
    { side: 'left', step: 'character', stretches: true },
  ],
  [
    'move cursor to select till start of line',
    'shift+home',
    'Select to start of line',
    { side: 'left', step: 'line', stretches: true },
  ],
  [
    'move the cursor to select the left word',
    'ctrl+shift+arrow left',
    'Select word to the left',
    { side: 'left', step: 'word', stretches: true },
  ],
  [
    'move the cursor forward one character',
    'arrow right',
    'move cursor right',
    { side: 'right', step: 'character' },
  ],
  [
    'move the cursor to the end of line',
    'end',
    'move cursor to the end of line',
    { side: 'right', step: 'line' },
  ],
  [
    'move the cursor to the right word',
    'ctrl+arrow right',
    'move cursor to word on the right',
    { side: 'right', step: 'wordWithBlanks' },
  ],
  [
    'move the cursor right select',
    'shift+arrow right',
    'Select right',
    { side: 'right', step: 'character', stretches: true },
  ],
  [
    'move cursor to select till end of line',
    'shift+end',
    'Select to end of line',
    { side: 'right', step: 'line', stretches: true },
  ],
  [
    'move the cursor to select the right word',
    'ctrl+shift+arrow right',
    'Select word to the right',
    { side: 'right', step: 'word', stretches: true },
  ],
];

export const horizontalCaretCommands = moves.map(
  ([key, command, description, move]) =>
    new CommandShortcutEvent({ key, command, description, handler: (state) => run(state, move) }),
);

function run(state: EditorState, { side, step, stretches }: Move): KeyEventResult {
  const { selection } = state;
  if (!selection) return 'ignored';
  const towards = isRightToLeft(state) ? opposite[side] : side;
  if (!stretches) {
    moveCaret(state, towards, step);
    return 'handled';
  }
  const end = step === 'line' ? edgeOfBlock(state, towards) : stepFrom(state, selection.end, towards, step);
  if (!end) return 'ignored';
  select(state, { start: selection.start, end });
  return 'handled';
}

const opposite = { left: 'right', right: 'left' } as const;

/** In a text that runs the other way, the key to the left leads to its end. */
function isRightToLeft(state: EditorState): boolean {
  const node = blockOfEnd(state);
  return !!node && state.services.get(EditorServiceKeys.geometry)?.textDirection(node) === 'rtl';
}

function edgeOfBlock(state: EditorState, side: Side): Position | null {
  const node = blockOfEnd(state);
  return node && (side === 'left' ? startOf(node) : endOf(node));
}

const blockOfEnd = ({ selection, document }: EditorState): Node | null =>
  selection && document.nodeAtPath(selection.end.path);
