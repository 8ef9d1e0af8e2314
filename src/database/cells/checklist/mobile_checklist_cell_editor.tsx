import type { MessageInitShape } from '@bufbuild/protobuf';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { callKeyboard } from '~/platform/call_keyboard.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { useKeyboardInset } from '~/ui_kit/sheet/keyboard_inset.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { ChecklistCellDataChangesetPBSchema } from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import type { CellProps } from '../cell_kind.ts';
import sheetCss from '../editor_sheet.module.css';
import { editorSheet } from '../editor_sheet.ts';
import css from './mobile_checklist_cell_editor.module.css';
import { MobileChecklistTaskRow } from './mobile_checklist_task_row.tsx';

/** A cell's tasks, to be ticked, named, added and deleted. */
function MobileChecklistCellEditor({ cell }: { cell: CellProps }) {
  const { options = [], selectedOptions = [] } = useCellData(cell, FieldType.Checklist) ?? {};
  const done = new Set(selectedOptions.map(({ id }) => id));
  const ids = { viewId: cell.database.viewId, rowId: cell.row.rowId, fieldId: cell.field.field.id };
  const change = (
    part: MessageInitShape<typeof ChecklistCellDataChangesetPBSchema>,
  ): Promise<CoreResult<void>> => runCommand(send('UpdateChecklistCell', { ...ids, ...part }));

  const list = useRef<HTMLUListElement>(null);
  const isAdding = useRef(false);
  const add = async () => {
    const endCall = callKeyboard(t('grid.checklist.taskHint'));
    isAdding.current = true;
    const added = await change({ insertOptions: [''] });
    if (added.kind === 'success') return;
    isAdding.current = false;
    endCall();
  };
  const lastId = options.at(-1)?.id;
  useLayoutEffect(() => {
    if (!isAdding.current || lastId === undefined) return;
    isAdding.current = false;
    [...list.current!.querySelectorAll('input')].at(-1)?.focus();
  }, [lastId]);

  const covered = useKeyboardInset();
  useEffect(() => {
    const { activeElement } = document;
    if (covered && list.current!.contains(activeElement)) activeElement!.scrollIntoView({ block: 'nearest' });
  }, [covered]);

  return (
    <ul ref={list} className={`${sheetCss.body} ${css.tasks}`}>
      {options.map((task) => (
        <MobileChecklistTaskRow
          key={task.id}
          task={task}
          place={{ kind: 'taskName', ...ids, taskId: task.id }}
          isDone={done.has(task.id)}
          onTick={() => void change({ selectedOptionIds: [task.id] })}
          onRenamed={(name) => change({ updateOptions: [{ ...task, name }] })}
          onDelete={() => void change({ deleteOptionIds: [task.id] })}
        />
      ))}
      <li>
        <TapArea className={css.add} onTap={() => void add()}>
          <SvgIcon icon="16x/add" size={20} color="var(--icon-2)" />
          {t('grid.checklist.addNew')}
        </TapArea>
      </li>
    </ul>
  );
}

export const openChecklistSheet = (cell: CellProps): Promise<void> =>
  openSheet(() => <MobileChecklistCellEditor cell={cell} />, editorSheet(t('grid.field.checklistFieldName')));
