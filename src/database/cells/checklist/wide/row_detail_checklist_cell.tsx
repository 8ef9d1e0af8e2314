/*
 * Shows the tasks of one checklist cell with a switch that hides those that are done, and a button
 * that adds another. Adding takes two steps: an unnamed task is stored, and when the list comes
 * back with another task at its end, an effect puts the focus into its name. The id kept in
 * `lastBefore` joins the two steps and holds back further requests meanwhile.
 */
import { useEffect, useRef, useState } from 'react';
import { callKeyboard } from '~/platform/call_keyboard.ts';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { leaveFocus } from '~/ui_kit/elements/leave_focus.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { CellProps } from '../../cell_kind.ts';
import { ChecklistValue } from '../checklist_value.tsx';
import { goToUnnamed, namesIn } from '../next_task.ts';
import { useChecklist } from '../use_checklist.ts';
import css from './checklist.module.css';
import { ChecklistTaskRow } from './checklist_task_row.tsx';

/** A checklist on a row's page, edited in its place. Enter in the last task makes the next one, or ends the writing. */
export function RowDetailChecklistCell(cell: CellProps) {
  const { tasks, add } = useChecklist(cell);
  const [hidesDone, setHidesDone] = useState(false);
  const shown = hidesDone ? tasks.filter(({ isDone }) => !isDone) : tasks;

  /** The task that was last when another was asked for: the one that comes behind it takes the focus. */
  const [lastBefore, setLastBefore] = useState<string>();
  // Taken from all tasks, not from those shown. An empty list needs an id, too, since undefined in
  // `lastBefore` means that no task is awaited.
  const lastId = tasks.at(-1)?.task.id ?? '';
  const hasCome = lastBefore !== undefined && lastId !== lastBefore;
  const list = useRef<HTMLUListElement>(null);
  const addTask = async () => {
    if (lastBefore !== undefined || goToUnnamed(list.current!)) return;
    const endCall = callKeyboard(t('grid.checklist.taskHint'));
    // Set before the task is sent, so that the list can be compared however early it changes.
    // After a success the effect clears it; after a failure it is cleared here, or every later
    // request would be dropped.
    setLastBefore(lastId);
    const added = await add('');
    if (added.kind === 'success') return;
    setLastBefore(undefined);
    endCall();
  };
  const button = useRef<HTMLButtonElement>(null);
  // Only the last row shown gets this. A blank name, such as Escape hands over from an unnamed
  // task, ends the writing at the button.
  const goOn = (name: string) => {
    if (name.trim()) void addTask();
    else button.current!.focus();
  };
  // Runs once the new row is in the page, so its field can be found. Clearing `lastBefore` turns
  // `hasCome` false again and lets the next request through.
  useEffect(() => {
    if (!hasCome) return;
    setLastBefore(undefined);
    if (list.current) namesIn(list.current).at(-1)?.focus();
  }, [hasCome]);

  return (
    <div className={css.inPlace}>
      <div className={css.head}>
        {tasks.length > 0 && <ChecklistValue {...cell} style="desktopRowDetail" />}
        {tasks.length > 0 && (
          <HoverIconButton
            icon={<SvgIcon icon={hidesDone ? '24x/show' : '24x/hide'} size={16} color="var(--icon-2)" />}
            tooltipText={t(hidesDone ? 'grid.checklist.showComplete' : 'grid.checklist.hideComplete')}
            width={24}
            onPressed={() => setHidesDone(!hidesDone)}
          />
        )}
      </div>
      <ul ref={list} className={css.list}>
        {shown.map((task, index) => (
          <ChecklistTaskRow
            key={task.task.id}
            {...task}
            onSubmitted={index === shown.length - 1 ? goOn : undefined}
          />
        ))}
      </ul>
      <TapArea
        ref={button}
        className={css.add}
        data-empty={tasks.length === 0 || undefined}
        title={t('grid.checklist.addNew')}
        label={t('grid.checklist.addNew')}
        onMouseDown={leaveFocus}
        onTap={() => void addTask()}
      >
        <hr />
        <SvgIcon icon="16x/add" size={12} className={css.plus} />
        <hr />
      </TapArea>
    </div>
  );
}
