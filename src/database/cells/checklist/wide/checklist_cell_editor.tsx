import { type FormEvent, useEffect, useRef, useState } from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { plainTextIn } from '~/platform/copied_cell.ts';
import { useHeldText } from '~/ui_kit/draft_text_field/use_held_text.ts';
import { useClosingWork } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { WideCellEditor, WideCellEditorProps } from '../../cell_editor.ts';
import { ChecklistValue } from '../checklist_value.tsx';
import { useChecklist } from '../use_checklist.ts';
import { readTasks } from '../written_tasks.ts';
import css from './checklist.module.css';
import { ChecklistTaskRow } from './checklist_task_row.tsx';

/** A cell's tasks, with a field for the next one. */
function ChecklistCellEditor({ onLeft, isWritten, ...cell }: WideCellEditorProps) {
  const { tasks, add, addAll, newPlace } = useChecklist(cell);
  const [name, setName] = useState('');
  const field = useRef<HTMLInputElement>(null);
  const hasTasks = tasks.length > 0;
  useEffect(() => {
    if (!hasTasks) field.current?.focus();
  }, [hasTasks]);

  // Whoever goes on elsewhere in the middle of a task finds it in the list.
  useClosingWork(async () => {
    if (name.trim()) await add(name.trim());
  });

  // Nor does it end with the page.
  useHeldText(newPlace, '', name);

  const submit = async (event: FormEvent) => {
    event.preventDefault();
    field.current?.focus();
    setName('');
    if (!name) return onLeft?.('below');
    if (!name.trim()) return;
    const added = await add(name.trim());
    // What was refused is there again, unless somebody has gone on writing.
    if (added.kind === 'failure') setName((typed) => typed || name);
  };
  return (
    <div className={css.editor}>
      {hasTasks && (
        <>
          <div className={css.progress}>
            <ChecklistValue {...cell} style="desktopGrid" />
          </div>
          <ul className={css.tasks}>
            {tasks.map((task, index) => (
              <ChecklistTaskRow
                key={task.task.id}
                {...task}
                onSubmitted={index === tasks.length - 1 ? () => field.current?.focus() : undefined}
              />
            ))}
          </ul>
        </>
      )}
      <form className={css.new} onSubmit={submit}>
        <input
          ref={field}
          // biome-ignore lint/a11y/noAutofocus: whoever opens the editor writes or walks from here
          autoFocus
          aria-label={t('grid.checklist.addNew')}
          placeholder={t('grid.checklist.addNew')}
          value={name}
          onChange={({ target }) => setName(target.value)}
          onPaste={(event) => {
            const [first, ...others] = readTasks(plainTextIn(event.clipboardData));
            if (!first || others.length === 0) return;
            event.preventDefault();
            addAll([{ ...first, name: (name + first.name).trim() }, ...others]);
            setName('');
          }}
          onKeyDown={(event) => {
            if (event.key !== 'Tab' || event.shiftKey || !onLeft || belongsToWord(event.nativeEvent)) return;
            event.preventDefault();
            // What stands in the field is added as the editor closes.
            onLeft('next');
          }}
        />
        <button type="submit" data-empty={!name || undefined}>
          {t('grid.checklist.submitNewTask')}
        </button>
      </form>
    </div>
  );
}

export const checklistCellEditor: WideCellEditor = {
  Editor: ChecklistCellEditor,
  width: 360,
  maxHeight: 400,
};
