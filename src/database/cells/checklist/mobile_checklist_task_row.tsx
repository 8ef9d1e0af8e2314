/*
 * Draws one task of the sheet: its tick, its name and a button for the menu that deletes it. What
 * happens to the task is done by the functions it is given; the row itself decides where the focus
 * goes. The two lookups of a button depend on the list's markup: the rows are siblings, and the
 * item that adds a task is the last.
 */
import { useRef } from 'react';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { leaveFocus } from '~/ui_kit/elements/leave_focus.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './mobile_checklist_cell_editor.module.css';
import type { Task } from './use_checklist.ts';

interface MobileChecklistTaskRowProps extends Task {
  /** Enter, in a task that has a name. */
  readonly onSubmitted: () => void;
}

export function MobileChecklistTaskRow({ onSubmitted, ...props }: MobileChecklistTaskRowProps) {
  const { task, place, isDone, onTick, onRenamed, onDelete, onLeft, onPaste } = props;
  const row = useRef<HTMLLIElement>(null);
  const openMenu = async () => {
    // Closing the menu in another way gives undefined, and the task stays.
    if (!(await askToDelete(task.name))) return;
    // The focus would go with the task.
    if (row.current?.contains(document.activeElement)) {
      // The next item's first button is the tick of the next task or, after the last task, the
      // button that adds one. This has to come before onDelete, while the row is still there to be
      // asked.
      row.current.nextElementSibling?.querySelector('button')?.focus();
    }
    onDelete();
  };
  return (
    <li ref={row} className={css.task}>
      <TapArea
        className={css.button}
        role="checkbox"
        aria-checked={isDone}
        label={task.name || t('grid.checklist.taskHint')}
        onMouseDown={leaveFocus}
        onTap={onTick}
      >
        <SvgIcon
          icon={isDone ? '16x/check_filled' : '16x/uncheck'}
          size={20}
          color={isDone ? undefined : 'var(--icon-2)'}
        />
      </TapArea>
      <DraftTextField
        lines="wrapped"
        className={css.name}
        aria-label={t('grid.checklist.taskHint')}
        placeholder={t('grid.checklist.taskHint')}
        text={task.name}
        place={place}
        onSave={onRenamed}
        onBlur={onLeft}
        onPaste={onPaste}
        onSubmitted={(name) => {
          // A name of spaces counts as none. For such a task the focus moves to the last item's
          // button, and since the field is thereby left, onLeft deletes the task.
          if (name.trim()) return onSubmitted();
          // Whoever has no further task says so with Enter: the keyboard goes, and the focus to what adds one.
          row.current?.parentElement?.lastElementChild?.querySelector('button')?.focus();
        }}
      />
      <TapArea
        className={css.button}
        label={`${t('button.more')}: ${task.name}`}
        onMouseDown={leaveFocus}
        onTap={() => void openMenu()}
      >
        <SvgIcon icon="16x/three-dots" size={20} color="var(--icon-2)" />
      </TapArea>
    </li>
  );
}

/**
 * Resolves to true only through the button. The sheet's title is the task's name, so one sees
 * which task is meant.
 */
const askToDelete = (name: string): Promise<true | undefined> =>
  openSheet<true>(
    (close) => (
      <ActionList>
        <BottomSheetActionButton
          icon="24x/m_delete"
          label={t('button.delete')}
          isDangerous
          onTap={() => close(true)}
        />
      </ActionList>
    ),
    { title: name, withDragHandle: true },
  );
