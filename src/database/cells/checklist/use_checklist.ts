import type { ClipboardEvent, FocusEvent } from 'react';
import type { CoreResult } from '~/bridge/dispatch.ts';
import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import { holdWhileMade } from '~/bridge/unsaved/unsaved_text.ts';
import { plainTextIn } from '~/platform/copied_cell.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import type { SaveDraft } from '~/ui_kit/draft_text_field/draft.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import { cellTurns } from '../../core/cells/cell_turns.ts';
import { useShownCell } from '../../core/use_database.ts';
import type { CellProps } from '../cell_kind.ts';
import { idsOf } from '../ids_of_cell.ts';
import { addTasks, changeTasks } from './change_tasks.ts';
import { type KeptTask, readTasks } from './written_tasks.ts';

/** A task of a checklist, with all that can be done to it. */
export interface Task {
  readonly task: SelectOptionPB;
  /** Where its name is stored. */
  readonly place: TextPlace;
  readonly isDone: boolean;
  readonly onTick: () => void;
  readonly onRenamed: SaveDraft;
  readonly onDelete: () => void;
  /** For the field that its name is written in: a task without a name goes when that is left. */
  readonly onLeft: (event: FocusEvent<HTMLTextAreaElement>) => void;
  /** For that field, too: of several pasted lines each is a task. */
  readonly onPaste: (event: ClipboardEvent) => void;
}

/** A cell's tasks, however they are drawn. */
export function useChecklist(cell: CellProps): {
  readonly tasks: readonly Task[];
  readonly add: (name: string) => Promise<CoreResult<void>>;
  /** Such as those that are pasted. */
  readonly addAll: (tasks: readonly KeptTask[]) => void;
  /** Where the name of a new one is to be stored. */
  readonly newPlace: TextPlace;
} {
  const { options = [], selectedOptions = [] } = useShownCell(cell, FieldType.Checklist) ?? {};
  const done = new Set(selectedOptions.map(({ id }) => id));
  const ids = idsOf(cell);
  const change = (part: Parameters<typeof changeTasks>[1], step?: symbol) =>
    runCommand(changeTasks(cell, part, { step }));
  const onPaste = (event: ClipboardEvent) => {
    const [first, ...others] = readTasks(plainTextIn(event.clipboardData));
    if (!first || others.length === 0) return;
    event.preventDefault();
    document.execCommand('insertText', false, first.name);
    addAll(others);
  };
  const addAll = (tasks: readonly KeptTask[]) => void runCommand(addTasks(cell, tasks, cellTurns()));
  const newPlace = { kind: 'newTask', ...ids } as const;
  return {
    newPlace,
    addAll,
    tasks: options.map((task) => ({
      task,
      place: { kind: 'taskName', ...ids, taskId: task.id },
      isDone: done.has(task.id),
      onTick: () => void change({ selectedOptionIds: [task.id] }),
      onRenamed: (name, saving) => change({ updateOptions: [{ ...task, name: name.trim() }] }, saving?.step),
      onDelete: () => void change({ deleteOptionIds: [task.id] }),
      onPaste,
      onLeft: ({ target }) => {
        // Whoever looks into another window comes back to it.
        const isLeft = document.activeElement !== target;
        if (isLeft && !target.value.trim()) void change({ deleteOptionIds: [task.id] });
      },
    })),
    add: (name) => holdWhileMade(change({ insertOptions: [name] }), newPlace, name),
  };
}
