/*
 * Shows a cell's tasks in a sheet and keeps the writing going while tasks are added. A new task's
 * field exists only once the core has answered and the list is drawn again, so the words typed
 * until then are held under newPlace. When the last task's id changes, the focus moves into its
 * field and the held words are let go.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import { holdFirstText } from '~/bridge/unsaved/unsaved_text.ts';
import { callKeyboard } from '~/platform/call_keyboard.ts';
import { leaveFocus } from '~/ui_kit/elements/leave_focus.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { useKeyboardInset } from '~/ui_kit/sheet/keyboard_inset.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { CellProps } from '../cell_kind.ts';
import sheetCss from '../editor_sheet.module.css';
import { editorSheet } from '../editor_sheet.ts';
import css from './mobile_checklist_cell_editor.module.css';
import { MobileChecklistTaskRow } from './mobile_checklist_task_row.tsx';
import { goToUnnamed, namesIn } from './next_task.ts';
import { useChecklist } from './use_checklist.ts';

/** A cell's tasks, to be ticked, named, added and deleted. */
function MobileChecklistCellEditor({ cell }: { cell: CellProps }) {
  const { tasks, add: addTask, newPlace } = useChecklist(cell);
  const list = useRef<HTMLUListElement>(null);
  /** While a task is being added: lets go of what is typed for it. */
  const release = useRef<(() => void) | null>(null);
  const add = async () => {
    // A filled release means that a task is on its way, so a second tap adds no other. If the last
    // task has no name yet, the focus goes there instead.
    if (release.current || goToUnnamed(list.current!)) return;
    const call = callKeyboard(t('grid.checklist.taskHint'));
    release.current = holdFirstText(newPlace, call.words);
    const added = await addTask('');
    if (added.kind === 'success') return;
    release.current();
    release.current = null;
    // The next start adds it.
    const typed = call();
    holdFirstText(newPlace, () => typed);
  };
  // With three tasks, Enter in the second calls this with 2 and focuses the third. Enter in the
  // third calls it with 3, which is past the end, and adds one.
  const goOn = (next: number) => {
    if (next < tasks.length) namesIn(list.current!)[next]!.focus();
    else void add();
  };
  const lastId = tasks.at(-1)?.task.id;
  // Without the check of release, opening the sheet or a task added by somebody else would take
  // the focus, too. The field is focused before the words are released, and as a layout effect
  // this happens before the browser paints.
  useLayoutEffect(() => {
    if (!release.current || lastId === undefined) return;
    namesIn(list.current!).at(-1)?.focus();
    release.current();
    release.current = null;
  }, [lastId]);
  // If the sheet closes while a task is being added, the hold still ends.
  useEffect(() => () => release.current?.(), []);

  const covered = useKeyboardInset();
  // Once the keyboard covers part of the page, the field in use is scrolled to where it can be
  // seen. A focus outside the list is left alone.
  useEffect(() => {
    const { activeElement } = document;
    if (covered && list.current!.contains(activeElement)) activeElement!.scrollIntoView({ block: 'nearest' });
  }, [covered]);

  return (
    <ul ref={list} className={`${sheetCss.body} ${css.tasks}`}>
      {tasks.map((task, index) => (
        <MobileChecklistTaskRow key={task.task.id} {...task} onSubmitted={() => goOn(index + 1)} />
      ))}
      <li>
        <TapArea className={css.add} onMouseDown={leaveFocus} onTap={() => void add()}>
          <SvgIcon icon="16x/add" size={20} color="var(--icon-2)" />
          {t('grid.checklist.addNew')}
        </TapArea>
      </li>
    </ul>
  );
}

export const openChecklistSheet = (cell: CellProps): Promise<void> =>
  openSheet(
    () => <MobileChecklistCellEditor cell={cell} />,
    editorSheet(t('grid.field.checklistFieldName'), cell),
  );
