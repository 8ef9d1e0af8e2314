import { dateOfSeconds } from '~/base/calendar_day.ts';
import { equals } from '~/base/equals.ts';
import { makeFailure, makeSuccess } from '~/base/result.ts';
import { plainNumber } from '~/base/writing/plain_number.ts';
import { writeDay } from '~/base/writing/write_day.ts';
import { type CoreResult, makeNuvexError, sendAndRead } from '~/bridge/dispatch.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { keptWords, takeBackRefused } from '~/ui_kit/draft_text_field/draft.ts';
import { currentWriting, t } from '~/ui_kit/translations/index.ts';
import type { SelectOptionCellDataPB, TimestampCellDataPB, URLCellDataPB } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { DateFormatPB, type SelectOptionPB } from '~proto/type_option_pb.ts';
import { type CellData, type CellDataOf, type Unread, unread } from '../core/cells/cell_data.ts';
import { readCell } from '../core/cells/cell_mem_cache.ts';
import { cellTurns, type Turns } from '../core/cells/cell_turns.ts';
import type { FieldInfo } from '../core/fields/field_info.ts';
import type { StoredCell } from './cell_kind.ts';
import { addTasks, giveTasks, keepTasks } from './checklist/change_tasks.ts';
import { readTasks, writeTasks } from './checklist/written_tasks.ts';
import { copiedDate } from './date/date_cell_moments.ts';
import { giveDate, keepDate } from './date/kept_date.ts';
import { idsOf, textPlaceOf } from './ids_of_cell.ts';
import { chooseNamed, optionsOf, setChoices } from './select_option/change_options.ts';

type Done = Promise<CoreResult<unknown>>;

/**
 * What is done with the whole of a cell, whatever it holds: `Held` is undefined in an empty one. `Kept` is as much of it
 * as a person knows it by, so that two cells with the same hold the same.
 */
interface CellContents<Held, Kept> {
  /** What the cell shows, as a text that leaves it. */
  readonly textOf: (held: Held, field: FieldInfo) => string;
  /** Absent where only the core writes. */
  readonly changes?: {
    /** Puts a text in, as if it were typed. */
    readonly put: (cell: StoredCell, text: string, now: Held | undefined, turns: Turns) => Done;
    readonly keep: (held: Held | undefined, cell: StoredCell) => Kept;
    /** What of it hasn't been deleted since. */
    readonly stillThere?: (kept: Kept, cell: StoredCell) => Kept;
    readonly give: (cell: StoredCell, kept: Kept, now: Held | undefined, turns: Turns) => Done;
    /** What a text says, for a type that adds it to what it holds when it is put in. */
    readonly read?: (text: string) => Kept;
  };
}
/** Nobody but a type's own functions looks into what they keep. */
// biome-ignore lint/suspicious/noExplicitAny: each gets back what it has kept
type AnyContents<Held> = CellContents<Held, any>;
const contentsOf = <Held, Kept>(contents: CellContents<Held, Kept>): AnyContents<Held> => contents;

const idsIn = (held: SelectOptionCellDataPB | undefined) => held?.selectOptions.map(({ id }) => id) ?? [];
const write = (cell: StoredCell, text: string, turns: Turns): Done =>
  cell.database.cells.save(idsOf(cell), text, { wasTold: true, turns });
const put = (cell: StoredCell, text: string, _: unknown, turns: Turns) => write(cell, text.trim(), turns);

const typed = contentsOf<string, string>({
  textOf: (text) => text,
  changes: { put, keep: (text = '') => text, give: (cell, text, _, turns) => write(cell, text, turns) },
});

const number = contentsOf<string, string>({
  textOf: typed.textOf,
  changes: {
    ...typed.changes!,
    // The same in every format that the field may have by then.
    keep: (shown = '') => plainNumber(shown, currentWriting()),
  },
});

const options = contentsOf<SelectOptionCellDataPB, readonly string[]>({
  textOf: ({ selectOptions }) => namesOf(selectOptions).join(', '),
  changes: {
    put: (cell, text, now, turns) => chooseNamed(cell, text, idsIn(now), turns),
    keep: idsIn,
    stillThere: (ids, cell) => ids.filter((id) => optionsOf(cell).some((option) => option.id === id)),
    give: (cell, ids, now, turns) => setChoices(cell, ids, idsIn(now), turns),
  },
});

const writtenByCore = contentsOf<TimestampCellDataPB, never>({
  textOf: ({ timestamp, dateTime }, { field }) => {
    const { dateFormat = DateFormatPB.Friendly } =
      readTypeOption(field, FieldType.CreatedTime, FieldType.LastEditedTime) ?? {};
    if (timestamp === undefined) return dateTime;
    const day = (dateFormat: DateFormatPB) =>
      writeDay(dateOfSeconds(timestamp), { dateFormat, locale: currentWriting() });
    return dateTime.replace(day(dateFormat), day(DateFormatPB.Friendly));
  },
});

const contents: { readonly [Type in FieldType]: AnyContents<CellDataOf<Type>> } = {
  [FieldType.RichText]: typed,
  [FieldType.Number]: number,
  [FieldType.Checkbox]: contentsOf<string, boolean>({
    textOf: (text) => text,
    changes: {
      put,
      keep: (text) => text === 'Yes',
      give: (cell, isTicked, _, turns) => write(cell, isTicked ? 'Yes' : 'No', turns),
    },
  }),
  [FieldType.URL]: contentsOf<URLCellDataPB, string>({
    textOf: ({ content }) => content,
    changes: {
      put,
      keep: (link) => link?.content ?? '',
      give: (cell, text, _, turns) => write(cell, text, turns),
    },
  }),
  [FieldType.DateTime]: contentsOf({
    textOf: (held) => (held.timestamp ? copiedDate(held) : ''),
    changes: {
      put,
      keep: keepDate,
      give: (cell, kept, _, turns) => giveDate(idsOf(cell), kept, turns),
    },
  }),
  [FieldType.SingleSelect]: options,
  [FieldType.MultiSelect]: options,
  [FieldType.Checklist]: contentsOf({
    textOf: (held) => writeTasks(keepTasks(held)),
    changes: {
      put: (cell, text, _, turns) => addTasks(cell, readTasks(text), turns),
      keep: keepTasks,
      give: giveTasks,
      read: readTasks,
    },
  }),
  [FieldType.CreatedTime]: writtenByCore,
  [FieldType.LastEditedTime]: writtenByCore,
};

const namesOf = (options: readonly SelectOptionPB[]) => options.map(({ name }) => name);

const find = (fieldType: FieldType) => contents[fieldType] as AnyContents<CellDataOf<FieldType>>;

/** What a cell shows, as a text that leaves it. */
export const textOfData = (data: CellData | Unread, field: FieldInfo): string =>
  data === unread || data.value === undefined ? '' : find(data.fieldType).textOf(data.value, field);

/** What a cell held at some time, to be given back to it. */
export interface KeptContent {
  readonly fieldType: FieldType;
  readonly kept: unknown;
  /** The same for a field that has another type by then. */
  readonly text: string;
}

export const keepContent = (cell: StoredCell, data: CellData): KeptContent => ({
  fieldType: data.fieldType,
  kept: find(data.fieldType).changes?.keep(data.value, cell),
  text: textOfData(data, cell.field),
});

/** Puts a text into the cell, which holds `now`, as if it were typed there. Undefined where only the core writes. */
export const putIntoCell = (
  cell: StoredCell,
  text: string,
  now: CellData,
  turns: Turns,
): Done | undefined => {
  const put = find(now.fieldType).changes?.put(cell, text, now.value, turns);
  return put && mend(cell, put);
};

/** Removes refused words from the cell when the change is done, also when it holds the same as before. */
async function mend(cell: StoredCell, change: Done): Done {
  const result = await change;
  if (result.kind === 'success') takeBackRefused(textPlaceOf(cell));
  return result;
}

/**
 * Gives the cell what it held once, in place of what it holds now. Undefined when that is the same. Where the field has
 * another type by now it gets the text, which that may refuse.
 */
export function giveBack(
  cell: StoredCell,
  { fieldType, kept, text }: KeptContent,
  now: CellData,
  turns: Turns,
): Done | undefined {
  const { changes } = find(now.fieldType);
  if (fieldType !== now.fieldType) {
    if (text === textOfData(now, cell.field)) return undefined;
    return fillCell(cell, text, now, turns) ?? Promise.resolve(makeFailure(onlyCoreWrites()));
  }
  const wanted = changes?.stillThere?.(kept, cell) ?? kept;
  if (!changes || equals(wanted, changes.keep(now.value, cell))) return undefined;
  return changes.give(cell, wanted, now.value, turns);
}

/** Puts a text in place of all that the cell holds, also where a typed one would be added to that. */
export function fillCell(cell: StoredCell, text: string, now: CellData, turns: Turns): Done | undefined {
  const { changes } = find(now.fieldType);
  if (changes?.read) return changes.give(cell, changes.read(text), now.value, turns);
  return putIntoCell(cell, text, now, turns);
}

const onlyCoreWrites = () => makeNuvexError(ErrorCode.FieldInvalidOperation, t('message.failed'));

/** Answers false when people were told that it can't be done. */
export const emptyCell = (cell: StoredCell): Promise<boolean> =>
  cellTurns().hold(async (turns) => (await runCommand(emptyIn(cell, turns))).kind === 'success');

/** The same as a part of something else. */
export async function emptyIn(cell: StoredCell, turns: Turns): Done {
  const answer = await sendAndRead(readCell, 'GetCell', idsOf(cell));
  if (answer.kind === 'failure') return answer;
  const now = answer.value;
  const emptied = giveBack(cell, keepContent(cell, { ...now, value: undefined }), now, turns);
  // Where only refused words go, the history hears of it all the same.
  const goes = () => turns.change(idsOf(cell), async () => makeSuccess(undefined));
  const hasWords = keptWords(textPlaceOf(cell)) !== undefined;
  return mend(cell, emptied ?? (hasWords ? goes() : Promise.resolve(makeSuccess(undefined))));
}
