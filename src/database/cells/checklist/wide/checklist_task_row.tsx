import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { Task } from '../use_checklist.ts';
import css from './checklist.module.css';

interface ChecklistTaskRowProps extends Task {
  /** Enter, once the name is on its way to be stored. */
  readonly onSubmitted?: ((name: string) => void) | undefined;
}

/** A task that is ticked, named and deleted in its place. */
export function ChecklistTaskRow(props: ChecklistTaskRowProps) {
  const { task, place, isDone, onTick, onRenamed, onDelete, onLeft, onPaste, onSubmitted } = props;
  return (
    <li className={css.task}>
      <TapArea
        className={css.button}
        role="checkbox"
        aria-checked={isDone}
        label={task.name || t('grid.checklist.taskHint')}
        onTap={onTick}
      >
        <SvgIcon
          icon={isDone ? '16x/check_filled' : '16x/uncheck'}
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
        onKeyDown={({ key, currentTarget, nativeEvent }) => {
          if (key !== 'Escape' || belongsToWord(nativeEvent)) return;
          // A task without a name goes, and the focus would come to the button that deletes the one before.
          if (onSubmitted && !currentTarget.value.trim()) onSubmitted('');
          else currentTarget.blur();
        }}
        onSubmitted={onSubmitted}
      />
      <TapArea className={css.delete} label={`${t('button.delete')}: ${task.name}`} onTap={onDelete}>
        <SvgIcon icon="16x/delete" color="var(--icon-2)" />
      </TapArea>
    </li>
  );
}
