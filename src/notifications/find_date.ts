import { fromBinary } from '@bufbuild/protobuf';
import { dateOfSeconds } from '~/base/calendar_day.ts';
import { type CoreResult, send, sendAndRead } from '~/bridge/dispatch.ts';
import { CellPBSchema, type DateCellDataPB, DateCellDataPBSchema } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB, type ViewPB } from '~proto/folder_pb.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import { type DateMention, readDateMention } from './date_mention.ts';
import type { RemindedDate } from './reminder_option.ts';

/** What has become of a reminder's date. */
type FoundDate =
  /** `viewId` is that of a page that shows it; for a row's notes, of one that shows the row. */
  | { readonly type: 'date'; readonly date: RemindedDate; readonly viewId: string }
  /** In the trash, or in a field of another type: it may come back. */
  | { readonly type: 'hidden' }
  /** No date names the reminder any more. */
  | { readonly type: 'gone' }
  /** It couldn't be read. */
  | { readonly type: 'unknown' };

const isMissing = (result: CoreResult<unknown>) =>
  result.kind === 'failure' && result.failure.code === ErrorCode.RecordNotFound;

/** Looks for the date that a reminder belongs to. Many reminders may share what `findTable` has found. */
export async function findDate(reminder: ReminderPB, findTable: typeof findView): Promise<FoundDate> {
  const { id, objectId, meta } = reminder;
  if (meta.block_id) return findDateInText(reminder, findTable);
  const { row_id: rowId = '', field_id: fieldId, database_id: databaseId = '' } = meta;
  if (!fieldId) return { type: 'unknown' };
  const view = await findTable(objectId, databaseId);
  if (typeof view !== 'object') return { type: view };
  const { viewId } = view;
  const cell = await sendAndRead(readDateCell, 'GetCell', { viewId, rowId, fieldId });
  if (cell.kind === 'failure') return { type: isMissing(cell) ? 'gone' : 'unknown' };
  if (!cell.value) return { type: 'hidden' };
  const { timestamp, includeTime, reminderId } = cell.value;
  if (reminderId !== id || !timestamp) return { type: 'gone' };
  return { type: 'date', viewId, date: { moment: dateOfSeconds(timestamp), includeTime } };
}

/** Of an open document the stored text may be a moment old: its own page keeps its reminders in step. */
async function findDateInText(
  { id, objectId, meta: { view_id: tableId, database_id: databaseId = '' } }: ReminderPB,
  findTable: typeof findView,
): Promise<FoundDate> {
  const document = await send('GetDocumentData', { documentId: objectId });
  if (document.kind === 'failure') return { type: isMissing(document) ? 'gone' : 'unknown' };
  const { blocks, meta } = document.value;
  const texts = [...Object.values(meta?.textMap ?? {}), ...Object.values(blocks).map(({ data }) => data)];
  const mention = texts
    .flatMap((text) => (text.includes(id) ? dateMentionsIn(text) : []))
    .find(({ reminderId }) => reminderId === id);
  if (!mention) return { type: 'gone' };
  const date = { moment: mention.date, includeTime: mention.includeTime };
  if (tableId) {
    const table = await findTable(tableId, databaseId);
    return typeof table === 'object' ? { type: 'date', date, ...table } : { type: table };
  }
  const page = await send('GetView', { value: objectId });
  if (page.kind === 'failure') return { type: isMissing(page) ? 'hidden' : 'unknown' };
  return { type: 'date', viewId: objectId, date };
}

/** The dates in a stored text, which stands alone or among the attributes of its block. */
function dateMentionsIn(json: string): DateMention[] {
  const stored = JSON.parse(json);
  const text: unknown = Array.isArray(stored) ? stored : stored?.delta;
  if (!Array.isArray(text)) return [];
  return text.flatMap((operation) => {
    const mention = operation?.attributes?.mention;
    return (mention && readDateMention(mention)) ?? [];
  });
}

/** Undefined when the field has another type by now. */
function readDateCell(answer: Uint8Array): DateCellDataPB | undefined {
  const { fieldType, data } = fromBinary(CellPBSchema, answer);
  return fieldType === FieldType.DateTime ? fromBinary(DateCellDataPBSchema, data) : undefined;
}

export type FoundView = { readonly viewId: string } | 'hidden' | 'gone' | 'unknown';

/** The page with this id or, when that is deleted, another that shows the same table. */
export async function findView(viewId: string, databaseId: string): Promise<FoundView> {
  const own = await send('GetView', { value: viewId });
  if (!isMissing(own)) return own.kind === 'success' ? { viewId } : 'unknown';
  const [workspace, trash] = await Promise.all([send('ReadCurrentWorkspace'), send('ListTrashItems')]);
  if (workspace.kind === 'failure' || trash.kind === 'failure') return 'unknown';
  const isSameTable = async (id: string) => {
    const database = await send('GetDatabaseId', { value: id });
    return database.kind === 'success' && database.value.value === databaseId;
  };
  for (const { id, layout } of withAllBelow(workspace.value.views)) {
    if (layout !== ViewLayoutPB.Document && (await isSameTable(id))) return { viewId: id };
  }
  // What lies in the trash still has its table.
  for (const id of [viewId, ...trash.value.items.map((item) => item.id)]) {
    if (await isSameTable(id)) return 'hidden';
  }
  return 'gone';
}

const withAllBelow = (views: readonly ViewPB[]): ViewPB[] =>
  views.flatMap((view) => [view, ...withAllBelow(view.childViews)]);
