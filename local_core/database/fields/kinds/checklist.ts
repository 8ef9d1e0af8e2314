/*
 * Keeps a to-do list in one cell as JSON and works out what the cell shows from it: the tasks,
 * those that are done and their share. Reading, writing and changing all go through the same list
 * of tasks, and the empty string stands for a list without any. Texts from elsewhere become tasks
 * that aren't done, each under a new id.
 */
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { type ChecklistCellDataChangesetPB, ChecklistCellDataPBSchema } from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { encode } from '../../../engine/encoded.ts';
import { newId } from '../../../engine/ids.ts';
import type { FieldKind } from '../field_kind.ts';

export interface Task {
  id: string;
  name: string;
  done?: boolean;
}

/** The content is a list of `Task` as JSON. */
export const checklist: FieldKind = {
  keeps: 'json',
  newName: (say) => say('Checklist'),
  newOption: () => writeTypeOption(FieldType.Checklist, {}),
  checkOption: (typeOptionData) => {
    readTypeOption({ fieldType: FieldType.Checklist, typeOptionData }, FieldType.Checklist);
    return typeOptionData;
  },
  cells: () => ({
    encode: (content) => {
      const options = readTasks(content);
      const selectedOptions = options.filter(({ done }) => done);
      const percentage = selectedOptions.length / options.length;
      return encode(ChecklistCellDataPBSchema, { options, selectedOptions, percentage });
    },
    texts: (content) => readTasks(content).map(({ name }) => name),
    fromTexts: (texts) => writeTasks(texts.map((name) => ({ id: newId(), name }))),
  }),
};

export const readTasks = (content: string): Task[] => (content ? JSON.parse(content) : []);
export const writeTasks = (tasks: Task[]) => (tasks.length ? JSON.stringify(tasks) : '');

/** The tasks after a change. An unknown id is ignored: a late change must not revive a deleted task. */
export function changeTasks(tasks: readonly Task[], change: ChecklistCellDataChangesetPB): Task[] {
  // These ids flip, whatever their state was: a task that is done becomes undone. In a set, an id
  // that is sent twice still flips once.
  const toggled = new Set(change.selectedOptionIds);
  const deleted = new Set(change.deleteOptionIds);
  const names = new Map(change.updateOptions.map(({ id, name }) => [id, name]));
  // Deleting wins over a new name or a flip for the same id. The order of the tasks stays, and new
  // ones go to the end.
  return [
    ...tasks
      .filter(({ id }) => !deleted.has(id))
      .map(({ id, name, done }) => ({
        id,
        name: names.get(id) ?? name,
        done: toggled.has(id) ? !done : done,
      })),
    ...change.insertOptions.map((name) => ({ id: newId(), name })),
  ];
}
