/*
 * Lets people pick an action for one row or column from a sheet, and carries it out once the
 * sheets are closed. The sheet of actions closes with a value: a function to run on the table, or
 * the word 'color' or 'width' for a choice that needs a further step. openTableMenu acts on that
 * value and goes back and forth between the actions and the colours until people settle. What it
 * sets up for the text beforehand it undoes before it runs the edit.
 */
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { BottomSheetHeader } from '~/ui_kit/sheet/bottom_sheet.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { AboveTheText, keepTextsPlace, makeRoom } from '../../toolbar/open_text_sheet.tsx';
import { TableColorPicker } from './table_color_picker.tsx';
import { TableEdit, type TableLine } from './table_edit.ts';

/**
 * The parameters are those of the TableEdit methods, so these can be handed to close as they are.
 * They are then called without their object, which works as long as they don't use this.
 */
type Run = (state: EditorState, table: Node, line: TableLine) => void;

interface TableMenuOptions {
  /** Tells whether the line's colour is being chosen: people then watch the table itself. */
  readonly onColoring: (isColoring: boolean) => void;
  /** Lets people change the width of a column. */
  readonly chooseWidth: () => Promise<void>;
}

/** Offers what can be done with a row or a column, and does it. */
export async function openTableMenu(
  state: EditorState,
  table: Node,
  line: TableLine,
  { onColoring, chooseWidth }: TableMenuOptions,
): Promise<void> {
  // The two are undone in reverse order below.
  const goBack = keepTextsPlace(state);
  const comeBack = makeRoom(state);
  const openActions = () => openLineActions(line);
  let run = await openActions();
  // Each way back from the colours opens the actions again, where 'color' may be chosen once more.
  while (run === 'color') {
    // While this is true the handles don't draw their mark on the line.
    onColoring(true);
    const isBack = await openColors(state, table, line);
    onColoring(false);
    // Leaving the colours in any other way gives undefined, which ends the loop and runs nothing.
    run = isBack ? await openActions() : undefined;
  }
  // Awaited before comeBack, so the room made for the sheets lasts until the width is chosen.
  if (run === 'width') await chooseWidth();
  comeBack();
  goBack();
  // The words 'color' and 'width' have been dealt with by now, and a sheet closed without a choice
  // has no function to run.
  if (typeof run === 'function') run(state, table, line);
}

const sheet = {
  withHeader: true,
  withDivider: false,
  withDragHandle: true,
  backgroundColor: 'var(--raised)',
};

/**
 * Nothing is edited while the sheet is open; a tap only closes it with the choice. To add behind a
 * line the index grows by one: behind the last of 3 rows it is 3, the count, where add puts the
 * row last. The width is offered for columns alone, and its label counts from 1.
 */
const openLineActions = ({ direction, index }: TableLine) =>
  openSheet<Run | 'color' | 'width'>(
    (close) => (
      <AboveTheText>
        <ActionList>
          <BottomSheetActionButton
            icon="16x/add"
            label={t('document.plugins.table.addAfter')}
            onTap={() =>
              close((state, table, { direction, index }) =>
                TableEdit.add(state, table, { direction, index: index + 1 }),
              )
            }
          />
          <BottomSheetActionButton
            icon="16x/add"
            label={t('document.plugins.table.addBefore')}
            onTap={() => close(TableEdit.add)}
          />
          <BottomSheetActionButton
            icon="16x/delete"
            label={t('document.plugins.table.delete')}
            isDangerous
            onTap={() => close(TableEdit.remove)}
          />
          <BottomSheetActionButton
            icon="16x/copy"
            label={t('document.plugins.table.duplicate')}
            onTap={() => close(TableEdit.duplicate)}
          />
          <BottomSheetActionButton
            icon="16x/close"
            label={t('document.plugins.table.clear')}
            onTap={() => close(TableEdit.clearContent)}
          />
          {direction === 'col' && (
            <BottomSheetActionButton
              icon="16x/full_view"
              label={t('editor.colWidth', { column: index + 1 })}
              onTap={() => close('width')}
            />
          )}
          <BottomSheetActionButton
            icon="24x/color_format"
            label={t('document.plugins.table.bgColor')}
            onTap={() => close('color')}
          >
            <SvgIcon icon="16x/arrow_right" size={20} />
          </BottomSheetActionButton>
        </ActionList>
      </AboveTheText>
    ),
    { ...sheet, title: t('document.plugins.action') },
  );

/** Whether people want to go back to the other actions. */
async function openColors(state: EditorState, table: Node, line: TableLine): Promise<boolean> {
  // Stays false however the sheet is closed, unless the back button is tapped.
  let isBack = false;
  await openSheet(
    (close) => (
      <AboveTheText>
        <BottomSheetHeader
          title={t('document.plugins.table.bgColor')}
          withBackButton
          onBack={() => {
            // Set before closing, since this sheet hands over no value and the flag is read as
            // soon as it has closed.
            isBack = true;
            close();
          }}
        />
        <TableColorPicker state={state} table={table} line={line} />
      </AboveTheText>
    ),
    { ...sheet, withHeader: false, title: t('document.plugins.table.bgColor'), backdropColor: 'transparent' },
  );
  return isBack;
}
