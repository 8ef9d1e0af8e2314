import { dateOfSeconds } from '~/base/calendar_day.ts';
import { equals } from '~/base/equals.ts';
import { writeDay } from '~/base/writing/write_day.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { takeBackRefused } from '~/ui_kit/draft_text_field/draft.ts';
import { currentWriting } from '~/ui_kit/translations/index.ts';
import type { SelectOptionCellDataPB, TimestampCellDataPB } from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { DateFormatPB, type SelectOptionPB } from '~proto/type_option_pb.ts';
import { type CellData, type CellDataOf, cellValue, ifRead, type Unread } from '../core/cells/cell_data.ts';
import type { FieldInfo } from '../core/fields/field_info.ts';
import type { CellProps } from './cell_kind.ts';
import { addTasks, giveTasks } from './checklist/change_tasks.ts';
import { keepCellDate } from './date/change_cell_date.ts';
import { copiedDate } from './date/date_cell_moments.ts';
import { idsOf, textPlaceOf } from './ids_of_cell.ts';
import { chooseNamed, setChoices } from './select_option/change_options.ts';

type Done = Promise<CoreResult<unknown>>;

/** What is done with the whole of a cell, whatever it holds. */
interface CellContents<Held> {
  /** What the cell shows, as a text that leaves it. */
  readonly textOf: (held: Held, field: FieldInfo) => string;
  /** Puts a text in, as if it were typed. Absent where only the core writes. */
  readonly put?: (cell: CellProps, text: string) => Done;
  /** Keeps what the cell holds, and answers with the way to give it back. Without anything held it empties the cell. */
  readonly keep?: (cell: CellProps, held: Held | undefined) => () => Done;
}

const typed: CellContents<string> = {
  textOf: (text) => text,
  put: (cell, text) => cell.database.cells.save(idsOf(cell), text.trim()),
  keep:
    (cell, text = '') =>
    () =>
      cell.database.cells.save(idsOf(cell), text),
};

const options: CellContents<SelectOptionCellDataPB> = {
  textOf: ({ selectOptions }) => namesOf(selectOptions).join(', '),
  put: chooseNamed,
  keep: (cell, held) => () => setChoices(cell, held?.selectOptions ?? []),
};

const writtenByCore: CellContents<TimestampCellDataPB> = {
  textOf: ({ timestamp, dateTime }, { field }) => {
    const { dateFormat = DateFormatPB.Friendly } =
      readTypeOption(field, FieldType.CreatedTime, FieldType.LastEditedTime) ?? {};
    if (timestamp === undefined) return dateTime;
    const day = (dateFormat: DateFormatPB) =>
      writeDay(dateOfSeconds(timestamp), { dateFormat, locale: currentWriting() });
    return dateTime.replace(day(dateFormat), day(DateFormatPB.Friendly));
  },
};

const contents: { readonly [Type in FieldType]: CellContents<CellDataOf<Type>> } = {
  [FieldType.RichText]: typed,
  [FieldType.Number]: typed,
  [FieldType.Checkbox]: typed,
  [FieldType.URL]: {
    textOf: ({ content }) => content,
    put: typed.put!,
    keep: (cell, held) => typed.keep!(cell, held?.content),
  },
  [FieldType.DateTime]: {
    textOf: (held) => (held.timestamp ? copiedDate(held) : ''),
    put: typed.put!,
    keep: (cell, held) => keepCellDate(idsOf(cell), held),
  },
  [FieldType.SingleSelect]: options,
  [FieldType.MultiSelect]: options,
  [FieldType.Checklist]: {
    textOf: ({ options }) => namesOf(options).join('\n'),
    put: (cell, text) => addTasks(cell, text.split('\n')),
    keep: (cell, held) => () => giveTasks(cell, held),
  },
  [FieldType.CreatedTime]: writtenByCore,
  [FieldType.LastEditedTime]: writtenByCore,
};

const namesOf = (options: readonly SelectOptionPB[]) => options.map(({ name }) => name);

function findData(data: CellData | Unread, { field: { fieldType } }: FieldInfo) {
  const held = ifRead(cellValue(data, [fieldType]));
  return { held, contents: contents[fieldType] as CellContents<typeof held> };
}

const find = (cell: CellProps) => findData(cell.database.cells.get(idsOf(cell)), cell.field);

/** The same for what a cell was found to hold, also where nobody shows it. */
export function textOfData(data: CellData | Unread, field: FieldInfo): string {
  const { held, contents } = findData(data, field);
  return held === undefined ? '' : contents.textOf(held, field);
}

export const textOfCell = (cell: CellProps): string =>
  textOfData(cell.database.cells.get(idsOf(cell)), cell.field);

/** Puts a text into the cell, as if it were typed there. Says whether it was taken. */
export const putIntoCell = async (cell: CellProps, text: string): Promise<boolean> =>
  (await find(cell).contents.put?.(cell, text))?.kind !== 'failure';

export const emptyCell = (cell: CellProps): void => void find(cell).contents.keep?.(cell, undefined)();

/**
 * Answers with the way to give back what the cell holds now. That says so when nothing has changed since, and also takes
 * back what was typed there and refused.
 */
export function keepCell(cell: CellProps): () => Promise<boolean> {
  const { held, contents } = find(cell);
  const giveBack = contents.keep?.(cell, held);
  return async () => {
    // What was typed last may still be on its way.
    await cell.database.cells.read(idsOf(cell));
    if (takeBackRefused(textPlaceOf(cell))) return true;
    if (!giveBack || equals(find(cell).held, held)) return false;
    void giveBack();
    return true;
  };
}
