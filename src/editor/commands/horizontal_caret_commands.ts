import type { EditorState } from '~/editor/core/editor_state.ts';
import { collapsedAt, isCollapsed, type Position } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { EditorServiceKeys } from '../services/editor_service_keys.ts';
import { CommandShortcutEvent, type KeyEventResult } from '../services/keyboard/command_shortcut_event.ts';
import { edgeOfLine, type Step, select, stepFrom, stepOnScreen } from './caret_steps.ts';
import type { Towards } from './word_steps.ts';

/**
 * `line` is for Home and End, `side` for the arrows with Apple's Command key. Both lead to an edge of the line as the
 * screen breaks it: Home to where reading begins, an arrow to the side that it points at.
 */
type Reach = Step | 'line' | 'side';

/** With Shift a key stretches the selection instead of moving the caret. */
type Move = readonly [command: string, step: Reach, key: string, description: string];

const toTheLeft: readonly Move[] = [
  ['arrow left', 'character', 'move the cursor backward one character', 'move cursor left'],
  ['home', 'line', 'move the cursor at the start of line', 'move cursor to start of line'],
  [
    'cmd+arrow left',
    'side',
    'move the cursor to the left of the line',
    'move cursor to the left of the line',
  ],
  ['ctrl+arrow left', 'word', 'move the cursor to the left word', 'move cursor to word on the left'],
  ['shift+arrow left', 'character', 'move the cursor left select', 'Select left'],
  ['shift+home', 'line', 'move cursor to select till start of line', 'Select to start of line'],
  [
    'cmd+shift+arrow left',
    'side',
    'move cursor to select the line on its left',
    'Select to the left of the line',
  ],
  ['ctrl+shift+arrow left', 'word', 'move the cursor to select the left word', 'Select word to the left'],
];

const toTheRight: readonly Move[] = [
  ['arrow right', 'character', 'move the cursor forward one character', 'move cursor right'],
  ['end', 'line', 'move the cursor to the end of line', 'move cursor to the end of line'],
  [
    'cmd+arrow right',
    'side',
    'move the cursor to the right of the line',
    'move cursor to the right of the line',
  ],
  ['ctrl+arrow right', 'word', 'move the cursor to the right word', 'move cursor to word on the right'],
  ['shift+arrow right', 'character', 'move the cursor right select', 'Select right'],
  ['shift+end', 'line', 'move cursor to select till end of line', 'Select to end of line'],
  [
    'cmd+shift+arrow right',
    'side',
    'move cursor to select the line on its right',
    'Select to the right of the line',
  ],
  ['ctrl+shift+arrow right', 'word', 'move the cursor to select the right word', 'Select word to the right'],
];

/** Which way the key points on the screen. */
type Side = 'left' | 'right';

const commandsFor = (moves: readonly Move[], side: Side) =>
  moves.map(([command, step, key, description]) => {
    const stretches = command.includes('shift');
    return new CommandShortcutEvent({
      key,
      command,
      description,
      handler: (state) => run(state, { side, step, stretches }),
    });
  });

export const horizontalCaretCommands = [
  ...commandsFor(toTheLeft, 'left'),
  ...commandsFor(toTheRight, 'right'),
];

function run(
  state: EditorState,
  { side, step, stretches }: { side: Side; step: Reach; stretches: boolean },
): KeyEventResult {
  const { selection } = state;
  const node = selection && state.getNodeAtPath(selection.end.path);
  if (!node) return 'ignored';
  const isRightToLeft = state.services.get(EditorServiceKeys.geometry)?.textDirection(node) === 'rtl';
  // The arrows follow what is seen. Home is where reading begins, on either side.
  const isMirrored = isRightToLeft && step !== 'line';
  const towards = (side === 'left') === isMirrored ? 'end' : 'start';

  if (stretches) {
    const end = stepAside(state, selection.end, { side, towards, step });
    if (!end) return 'ignored';
    select(state, { start: selection.start, end });
    return 'handled';
  }
  const { start, end } = normalized(state, selection);
  const from = towards === 'start' ? start : end;
  // A selection shrinks to the end that the key points at, unless the key asks for the end of the line.
  const goesOn = isCollapsed(selection) || step === 'line' || step === 'side';
  const to = goesOn ? stepAside(state, from, { side, towards, step }) : from;
  if (to) select(state, collapsedAt(to));
  return 'handled';
}

function stepAside(
  state: EditorState,
  from: Position,
  { side, towards, step }: { side: Side; towards: Towards; step: Reach },
): Position | null {
  if (step === 'line' || step === 'side') {
    const geometry = state.services.get(EditorServiceKeys.geometry);
    return geometry?.edgeOfLine(from, towards) ?? edgeOfLine(state, from, towards);
  }
  const seen = step === 'character' ? stepOnScreen(state, from, side, towards) : null;
  return seen ?? stepFrom(state, from, towards, step);
}
