import { type ComponentType, createElement } from 'react';
import { logError } from '~/bridge/log.ts';
import { callKeyboard, hasWaitingWords, isKeyboardCalled, whenComposed } from '~/platform/call_keyboard.ts';
import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { watchReach } from '~/ui_kit/stack/watch_reach.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import type { CellProps, KeyedEditing } from './cell_kind.ts';
import { LeftToTable } from './left_to_table.tsx';

export interface WideCellEditorProps extends CellProps {
  /** Somebody is writing already: the editor begins with its field. */
  readonly isWritten: boolean;
  /** Closes the editor for a key that leads on to another cell. Undefined where no cells lie beside each other. */
  readonly onLeft?: KeyedEditing['onLeft'];
}

/** Edits a cell beside it, where there is a mouse. */
export interface WideCellEditor {
  readonly Editor: ComponentType<WideCellEditorProps>;
  readonly width: number;
  readonly maxHeight: number;
}

/** Edits what needs more room than its cell has. */
export interface CellEditor {
  readonly openSheet: (cell: CellProps) => Promise<void>;
  /** A phone never loads it. */
  readonly loadWide: () => Promise<WideCellEditor>;
  /** Whether one writes in the wide one as soon as it is open, also when nothing was typed on the cell. */
  readonly beginsWithText?: boolean;
}

/** The editor that was asked for last, until it is there. */
let coming: symbol | undefined;

/** Whether nobody waits any more for the one that is on its way: somebody has clicked elsewhere, and may come back. */
export const isEditorForsaken = (): boolean => coming !== undefined && !isKeyboardCalled();

/** Opens a cell's editor: below the cell's place on the screen where there is a mouse, else in a sheet. Ends when it closes. */
export async function openCellEditor(
  editor: CellEditor,
  cell: CellProps,
  target: Element,
  { typed, onLeft, put, onPaste, onPressed }: KeyedEditing = {},
): Promise<void> {
  if (!hasMouse()) return editor.openSheet(cell);
  const { name } = cell.field.field;
  const own = Symbol();
  coming = own;
  let isLeft = false;
  let callOff = () => {};
  const isCalledOff = new Promise<undefined>((resolve) => {
    callOff = () => resolve(undefined);
  });
  /** What is typed before there is a text for it is meant for this cell, or for the one to which the key leads from it. */
  const callFor = (key: string, typed?: string) =>
    callKeyboard(name, {
      typed,
      keepsTabs: true,
      onEscape: callOff,
      onLeft:
        put &&
        ((words) => {
          isLeft = true;
          put(key + words);
        }),
    });
  // People write at once, though the text that takes it may still have to be loaded.
  const endCall = callFor('', typed);
  const isInReach = watchReach(target);
  const wide = await Promise.race([editor.loadWide().catch(logError), isCalledOff]);
  await whenComposed();
  const isLatest = coming === own;
  if (isLatest) coming = undefined;
  if (isLeft || !isLatest) return;
  if (!isInReach()) {
    const words = endCall();
    if (words) put?.(words);
    return;
  }
  // Escape has called it off, or somebody has gone on elsewhere: it would take what is typed there.
  if (!isKeyboardCalled()) return;
  if (!wide) {
    // What can't be loaded has its sheet, which is there already.
    endCall();
    return editor.openSheet(cell);
  }
  const { Editor, width, maxHeight } = wide;
  let isWritten = typed !== undefined || editor.beginsWithText === true;
  let leavesTo: 'next' | 'below' | undefined;
  const leave = (to: typeof leavesTo) => {
    leavesTo = to;
    // What is typed from now on is meant for the next cell.
    callFor(to === 'next' ? '\t' : '\n');
    void popover.close();
  };
  const popover = openPopover({
    // A cell may stand in a popover itself.
    asBarrier: true,
    // From one cell to the next, or to a new row or column: nobody has to click twice, and words follow the click.
    passesTapsTo: '[role="grid"] :is(td[aria-colindex], [data-box]), [role="grid"] ~ div button',
    target: () => (target.isConnected ? target : null),
    offset: { x: 0, y: 4 },
    surface: { inlineSize: width, maxBlockSize: maxHeight },
    label: name,
    draw: () => {
      isWritten ||= hasWaitingWords();
      const drawn = createElement(Editor, { ...cell, isWritten, onLeft: onLeft && leave });
      if (!onPaste) return drawn;
      return createElement(LeftToTable, { onPaste, onPressed, onTaken: () => void popover.close() }, drawn);
    },
  });
  await popover.result;
  if (!leavesTo) return;
  await whenComposed();
  if (!isLeft) onLeft?.(leavesTo);
}
