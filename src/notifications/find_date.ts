import { fromBinary } from '@bufbuild/protobuf';
import { dateOfSeconds } from '~/base/calendar_day.ts';
import { type CoreResult, send, sendAndRead } from '~/bridge/dispatch.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import { readStoredBlock } from '~/editor/formats/stored_block.ts';
import { CellPBSchema, type DateCellDataPB, DateCellDataPBSchema } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB, type ViewPB } from '~proto/folder_pb.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import { readDateMention } from './date_mention.ts';
import type { RemindedDate } from './reminder_option.ts';

/** What has become of a reminder's date. */
export type FoundDate =
  /** `viewId` is that of a page that shows it; for a row's notes, of one that shows the row. */
  | { readonly type: 'date'; readonly date: RemindedDate; readonly viewId: string }
  /** In the trash, in a deleted row that can come back, or in a field of another type. */
  | { readonly type: 'hidden' }
  /** No date names the reminder any more. */
  | { readonly type: 'gone' }
  /** It couldn't be read. */
  | { readonly type: 'unknown' };

type FoundView = { readonly viewId: string } | 'hidden' | 'gone' | 'unknown';
/** The dates in a text by the reminders that they name, and whether it could be read to the last block. */
interface Text {
  readonly dates: ReadonlyMap<string, RemindedDate>;
  readonly isWhole: boolean;
}

const isMissing = (result: CoreResult<unknown>) =>
  result.kind === 'failure' && result.failure.code === ErrorCode.RecordNotFound;
/** Whether something that is missing can come back: only then does the core's refusal carry what it was. */
const canComeBack = (result: CoreResult<unknown>) =>
  isMissing(result) && result.kind === 'failure' && result.failure.payload.length > 0;

/** Looks for the dates that reminders belong to. Many may be in one table or text, which is read once for all of them. */
export class DateFinder {
  readonly #tables = new Map<string, Promise<FoundView>>();
  readonly #texts = new Map<string, Promise<Text | 'gone' | 'unknown'>>();
  readonly #pages = new Map<string, Promise<CoreResult<ViewPB>>>();

  /** The next ones are looked for afresh. */
  forget(): void {
    this.#tables.clear();
    this.#texts.clear();
    this.#pages.clear();
  }

  find(reminder: ReminderPB): Promise<FoundDate> {
    return reminder.meta.block_id ? this.#findInText(reminder) : this.#findInCell(reminder);
  }

  async #findInCell({ id, objectId, meta }: ReminderPB): Promise<FoundDate> {
    const { row_id: rowId = '', field_id: fieldId, database_id: databaseId = '' } = meta;
    if (!fieldId) return { type: 'unknown' };
    const view = await this.#findTable(objectId, databaseId);
    if (typeof view !== 'object') return { type: view };
    const { viewId } = view;
    const cell = await sendAndRead(readDateCell, 'GetCell', { viewId, rowId, fieldId });
    if (canComeBack(cell)) return { type: 'hidden' };
    if (cell.kind === 'failure') return { type: isMissing(cell) ? 'gone' : 'unknown' };
    if (!cell.value) return { type: 'hidden' };
    const { timestamp, includeTime, reminderId } = cell.value;
    if (reminderId !== id || !timestamp) return { type: 'gone' };
    return { type: 'date', viewId, date: { moment: dateOfSeconds(timestamp), includeTime } };
  }

  /** Of an open document the stored text may be a moment old: its own page keeps its reminders in step. */
  async #findInText({ id, objectId, meta }: ReminderPB): Promise<FoundDate> {
    const text = await kept(this.#texts, objectId, () => readText(objectId));
    if (typeof text !== 'object') return { type: text };
    const date = text.dates.get(id);
    if (!date) return { type: text.isWhole ? 'gone' : 'unknown' };
    const page = await this.#readPage(objectId);
    if (page.kind === 'failure') return { type: isMissing(page) ? 'hidden' : 'unknown' };
    const { view_id: tableId, around_view_id: aroundId, database_id: databaseId = '' } = meta;
    if (tableId) {
      const table = await this.#findTable(tableId, databaseId);
      return typeof table === 'object' ? { type: 'date', date, ...table } : { type: table };
    }
    const isHidden =
      aroundId &&
      (await this.#isInRow(page.value)) &&
      (await this.#findTable(aroundId, databaseId)) === 'hidden';
    return isHidden ? { type: 'hidden' } : { type: 'date', viewId: objectId, date };
  }

  #readPage(id: string): Promise<CoreResult<ViewPB>> {
    return kept(this.#pages, id, () => send('GetView', { value: id }));
  }

  /** Whether the page still lies below a row's notes, which are the only page without a parent. */
  async #isInRow({ parentViewId }: ViewPB): Promise<boolean> {
    if (!parentViewId) return true;
    const parent = await this.#readPage(parentViewId);
    return parent.kind === 'success' && this.#isInRow(parent.value);
  }

  #findTable(viewId: string, databaseId: string): Promise<FoundView> {
    return kept(this.#tables, viewId, () => findView(viewId, databaseId));
  }
}

function kept<Found>(all: Map<string, Promise<Found>>, key: string, find: () => Promise<Found>) {
  const found = all.get(key) ?? find();
  all.set(key, found);
  return found;
}

async function readText(documentId: string): Promise<Text | 'gone' | 'unknown'> {
  const document = await send('GetDocumentData', { documentId });
  if (document.kind === 'failure') return isMissing(document) ? 'gone' : 'unknown';
  const { blocks, meta } = document.value;
  const stored = Object.values(blocks).map((block) => readStoredBlock(block, meta));
  const dates = stored.flatMap((attributes) => remindedIn(attributes?.delta));
  return { dates: new Map(dates), isWhole: !stored.includes(null) };
}

function remindedIn(delta: unknown): [reminderId: string, date: RemindedDate][] {
  if (!Array.isArray(delta)) return [];
  return delta.flatMap(({ attributes }) => {
    const mention = readDateMention(attributeOf(attributes, 'mention'));
    if (!mention?.reminderId) return [];
    return [[mention.reminderId, { moment: mention.date, includeTime: mention.includeTime }]];
  });
}

/** Undefined when the field has another type by now. */
function readDateCell(answer: Uint8Array): DateCellDataPB | undefined {
  const { fieldType, data } = fromBinary(CellPBSchema, answer);
  return fieldType === FieldType.DateTime ? fromBinary(DateCellDataPBSchema, data) : undefined;
}

/** The page with this id or, when that is deleted, another that shows the same table. */
async function findView(viewId: string, databaseId: string): Promise<FoundView> {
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
