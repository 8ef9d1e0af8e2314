import { fromBinary, type MessageInitShape } from '@bufbuild/protobuf';
import { makeFailure, makeSuccess } from '~/base/result.ts';
import {
  CellPBSchema,
  ChecklistCellDataPBSchema,
  type DateCellDataPB,
  DateCellDataPBSchema,
  URLCellDataPBSchema,
} from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { CreateRowPayloadPBSchema } from '~proto/row_pb.ts';
import type { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { type CoreResult, makeNuvexError, send, sendAndRead } from '../dispatch.ts';
import { readTypeOption } from '../protocol/type_options.ts';

/** Where a row is made, and what it holds from the start. */
export type NewRowPlace = Pick<
  MessageInitShape<typeof CreateRowPayloadPBSchema>,
  'groupId' | 'rowPosition' | 'data'
>;

interface StoredText {
  readonly text: string;
  /** False for what makes no sense with another text beside it, such as a number. */
  readonly isWords?: boolean;
}

/** How a kind of text is read and stored. Without a text there is nothing any more that could hold one. */
export interface TextKind<Ids> {
  read(ids: Ids): Promise<CoreResult<StoredText | undefined>>;
  save(ids: Ids, text: string): Promise<CoreResult<unknown>>;
}
const kind = <Ids>(kind: TextKind<Ids>) => kind;

/** The texts that are stored as they are typed: all that a `DraftTextField` can stand for. */
export const textKinds = {
  pageName: kind<{ viewId: string }>({
    read: async ({ viewId }) => map(await send('GetView', { value: viewId }), ({ name }) => ({ text: name })),
    save: ({ viewId }, name) => send('UpdateView', { viewId, name }),
  }),

  userName: kind<object>({
    read: async () => map(await send('GetUserProfile'), ({ name }) => ({ text: name, isWords: false })),
    save: async (_, name) => {
      const user = await send('GetUserProfile');
      return user.kind === 'failure' ? user : send('UpdateUserProfile', { id: user.value.id, name });
    },
  }),

  fieldName: kind<{ viewId: string; fieldId: string }>({
    read: async ({ viewId, fieldId }) =>
      map(
        await send('GetFields', { viewId, fieldIds: { items: [{ fieldId }] } }),
        ({ items: [field] }) => field && { text: field.name },
      ),
    // One that was just emptied for a new name keeps the old one.
    save: async (ids, name) => (name ? send('UpdateField', { ...ids, name }) : makeSuccess(undefined)),
  }),

  /** Also that of an option which isn't stored before it has one: `color` is what it will have then. */
  optionName: kind<{ viewId: string; fieldId: string; optionId: string; color?: SelectOptionColorPB }>({
    read: async ({ color, ...ids }) =>
      map(await readOption(ids), ({ field, option }) =>
        option || (field && color !== undefined) ? { text: option?.name ?? '' } : undefined,
      ),
    save: async ({ color: firstColor, ...ids }, name) => {
      const stored = await readOption(ids);
      if (stored.kind === 'failure') return stored;
      const { color = firstColor } = stored.value.option ?? {};
      return send('InsertOrUpdateSelectOption', { ...ids, items: [{ id: ids.optionId, name, color }] });
    },
  }),

  /** That of an option which is being made for a cell, and chosen there. */
  newOption: kind<{ viewId: string; rowId: string; fieldId: string }>({
    read: async () => makeSuccess({ text: '' }),
    save: async (ids, optionName) => {
      const option = await send('CreateSelectOption', { ...ids, optionName });
      if (option.kind === 'failure') return option;
      const made = await send('InsertOrUpdateSelectOption', { ...ids, items: [option.value] });
      if (made.kind === 'failure') return made;
      // When an option of this name was made a moment before, only this chooses it.
      const insertOptionIds = [option.value.id];
      return send('UpdateSelectOptionCell', { cellIdentifier: ids, insertOptionIds });
    },
  }),

  /** What somebody looks for among a cell's options, and may be about to make. It is never stored, but waits for its field. */
  optionSearch: kind<{ viewId: string; rowId: string; fieldId: string }>({
    read: async () => makeSuccess({ text: '' }),
    save: async () => makeFailure(makeNuvexError(ErrorCode.InvalidParams, 'A search is never stored')),
  }),

  taskName: kind<{ viewId: string; rowId: string; fieldId: string; taskId: string }>({
    read: ({ taskId, ...cell }) => sendAndRead((answer) => readTaskName(answer, taskId), 'GetCell', cell),
    save: ({ taskId, ...cell }, name) =>
      send('UpdateChecklistCell', { ...cell, updateOptions: [{ id: taskId, name }] }),
  }),

  /** That of a task which is being added to a cell. */
  newTask: kind<{ viewId: string; rowId: string; fieldId: string }>({
    read: async () => makeSuccess({ text: '' }),
    save: (cell, name) => send('UpdateChecklistCell', { ...cell, insertOptions: [name] }),
  }),

  groupName: kind<{ viewId: string; groupId: string }>({
    read: async ({ viewId, groupId }) =>
      map(await send('GetGroups', { value: viewId }), ({ items }) => {
        const group = items.find((group) => group.groupId === groupId);
        return group && { text: group.groupName };
      }),
    save: (ids, name) => send('UpdateGroup', { ...ids, name }),
  }),

  /** The name of a row that is being made: `fieldId` is the column of the names. */
  newRow: kind<{ viewId: string; fieldId: string; row?: NewRowPlace | undefined }>({
    read: async () => makeSuccess({ text: '' }),
    save: ({ viewId, fieldId, row }, name) => {
      const cellDataByFieldId = { ...row?.data?.cellDataByFieldId, [fieldId]: name };
      return send('CreateRow', { ...row, viewId, data: { cellDataByFieldId } });
    },
  }),

  cell: kind<{ viewId: string; rowId: string; fieldId: string }>({
    read: (ids) => sendAndRead(readCellText, 'GetCell', ids),
    save: (ids, cellChangeset) => send('UpdateCell', { ...ids, cellChangeset }),
  }),
};

type TextKinds = typeof textKinds;

/** Names one stored text: its kind, and the ids that lead to it. */
export type TextPlace = {
  [Kind in keyof TextKinds]: { readonly kind: Kind } & Readonly<Parameters<TextKinds[Kind]['read']>[0]>;
}[keyof TextKinds];

function readCellText(answer: Uint8Array): StoredText | undefined {
  const { fieldType = FieldType.RichText, data } = fromBinary(CellPBSchema, answer);
  switch (fieldType) {
    case FieldType.RichText:
      return { text: new TextDecoder().decode(data) };
    case FieldType.Number:
    case FieldType.Checkbox:
      return { text: new TextDecoder().decode(data), isWords: false };
    case FieldType.URL:
      return { text: fromBinary(URLCellDataPBSchema, data).content };
    case FieldType.DateTime:
      return { text: storedDate(fromBinary(DateCellDataPBSchema, data)), isWords: false };
    case FieldType.SingleSelect:
    case FieldType.MultiSelect:
    case FieldType.Checklist:
    case FieldType.LastEditedTime:
    case FieldType.CreatedTime:
      return undefined;
    default:
      // A type that isn't named above fails the type check here.
      fieldType satisfies never;
      return undefined;
  }
}

/** A text by which a cell's date can be compared. It is never shown. */
export const storedDate = (data: DateCellDataPB | undefined): string =>
  data?.timestamp ? [data.timestamp, data.endTimestamp, data.includeTime].join(' ') : '';

async function readOption({ viewId, fieldId, optionId }: Record<'viewId' | 'fieldId' | 'optionId', string>) {
  const fields = await send('GetFields', { viewId, fieldIds: { items: [{ fieldId }] } });
  return map(fields, ({ items: [found] }) => {
    const field = found && readTypeOption(found, FieldType.SingleSelect, FieldType.MultiSelect);
    return { field, option: field?.options.find(({ id }) => id === optionId) };
  });
}

function readTaskName(answer: Uint8Array, taskId: string): StoredText | undefined {
  const { fieldType, data } = fromBinary(CellPBSchema, answer);
  if (fieldType !== FieldType.Checklist) return undefined;
  const task = fromBinary(ChecklistCellDataPBSchema, data).options.find(({ id }) => id === taskId);
  return task && { text: task.name };
}

const map = <From, To>(result: CoreResult<From>, change: (value: From) => To): CoreResult<To> =>
  result.kind === 'success' ? makeSuccess(change(result.value)) : result;
