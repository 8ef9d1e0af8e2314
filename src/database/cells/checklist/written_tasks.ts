import { readItem } from '~/editor/formats/list_signs.ts';

/** A task as a person knows it. */
export interface KeptTask {
  readonly name: string;
  readonly isDone: boolean;
}

export const boxOf = (isTicked: boolean): string => (isTicked ? '☑' : '☐');

/** The tasks as they leave a cell, a line each. */
export const writeTasks = (tasks: readonly KeptTask[]): string =>
  tasks.map(({ name, isDone }) => `${boxOf(isDone)} ${name}`).join('\n');

/** Their names alone, for a cell that holds no tasks. */
export const withoutBoxes = (text: string): string => text.replace(/^[☐☑] /gm, '');

/** A task for each line of a text, without the signs of the list that it was. Numbers are a part of it. */
export function readTasks(text: string): KeptTask[] {
  const lines = text.split(/[\r\n]+/).filter((line) => line.trim());
  return lines.map((line) => {
    const item = readItem(line);
    const isItem = item && item.kind !== 'number' && (item.kind !== 'dash' || lines.length > 1);
    return { name: line.slice(isItem ? item.signs.length : 0).trim(), isDone: isItem ? item.isDone : false };
  });
}
