import { fromBinary } from '@bufbuild/protobuf';
import type { AnswerOf, CoreEvent, RequestOf } from '~/bridge/protocol/events.ts';
import { writeTypeOption } from '~/bridge/protocol/type_options.ts';
import {
  type CellPB,
  ChecklistCellDataPBSchema,
  DateCellDataPBSchema,
  SelectOptionCellDataPBSchema,
  TimestampCellDataPBSchema,
  URLCellDataPBSchema,
} from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { DateFormatPB, TimeFormatPB } from '~proto/type_option_pb.ts';
import { Context } from '../../engine/context.ts';
import { TestCore } from '../../testing/test_core.ts';
import { createDatabase, createFurtherView, type DatabaseViewLayout } from '../database_contents.ts';
import { fieldsOf } from '../fields/field.ts';
import { optionsOf } from '../fields/kinds/select.ts';
import { findView, viewsOf } from '../views/database_view.ts';
import { describeNotification } from './describe_notification.ts';

/**
 * A database whose rows, fields, options and groups are called by their names. It starts as an open grid
 * with the rows A, B and C, and the fields Name, Status and Date.
 */
export class TestTable {
  core: TestCore;
  /** By id. What is gone keeps its name. */
  readonly #names = new Map<string, string>();

  private constructor(core: TestCore) {
    this.core = core;
  }

  static async open(): Promise<TestTable> {
    const table = new TestTable(await TestCore.withGuest());
    // The store then holds this table alone.
    const { views } = await table.core.send('ReadCurrentWorkspace');
    await table.core.send('DeleteView', { items: views.map(({ id }) => id) });
    await table.core.send('PermanentlyDeleteAllTrashItem');
    // So that dates read the same on every device.
    await table.core.send('SetAppearanceSetting', { locale: { languageCode: 'en' } });
    createDatabase(table.context, 'grid', ViewLayoutPB.Grid);
    const { rows, fields } = await table.core.send('GetDatabase', { value: 'grid' });
    const { fieldId } = fields[0]!;
    for (const [index, { id: rowId }] of rows.entries()) {
      await table.core.send('UpdateCell', { viewId: 'grid', rowId, fieldId, cellChangeset: 'ABC'[index]! });
    }
    const dateOption = { dateFormat: DateFormatPB.Friendly, timeFormat: TimeFormatPB.TwelveHour };
    await table.core.send('UpdateFieldTypeOption', {
      viewId: 'grid',
      fieldId: table.id('Date'),
      typeOptionData: writeTypeOption(FieldType.DateTime, dateOption),
    });
    table.core.takeNotifications();
    return table;
  }

  get context(): Context {
    return new Context(this.core.core.store!);
  }

  /** The id of the thing with this name; the newest when there are several. */
  id(name: string): string {
    this.#learnNames();
    const found = [...this.#names].findLast(([, each]) => each === name);
    if (!found) throw new Error(`Nothing is called ${name}.`);
    return found[0];
  }

  nameOf(id: string): string {
    return this.#names.get(id) ?? id;
  }

  /** Adds a further view, and opens its page unless told otherwise. */
  async addView(id: string, layout: DatabaseViewLayout, { isOpen = true } = {}): Promise<void> {
    const { value } = await this.core.send('GetDatabaseId', { value: 'grid' });
    createFurtherView(this.context, id, layout, value);
    if (isOpen) await this.core.send('GetDatabase', { value: id });
  }

  /** Adds a field and names it. */
  async addField(name: string, fieldType: FieldType): Promise<string> {
    const { id } = await this.core.send('CreateField', { viewId: 'grid', fieldType, fieldName: name });
    this.core.takeNotifications();
    return id;
  }

  /** Sends a request, and tells in short lines what was posted. */
  async told<Event extends CoreEvent>(event: Event, request: RequestOf<Event>): Promise<string[]> {
    this.#learnNames();
    this.core.takeNotifications();
    await (this.core.send as (event: Event, request: unknown) => Promise<AnswerOf<Event>>)(event, request);
    this.#learnNames();
    return this.core.takeNotifications().map((each) => describeNotification(each, (id) => this.nameOf(id)));
  }

  /** Types into a cell of the grid. */
  async type(row: string, field: string, cellChangeset: string): Promise<void> {
    const cell = { viewId: 'grid', rowId: this.id(row), fieldId: this.id(field) };
    await this.core.send('UpdateCell', { ...cell, cellChangeset });
  }

  /** What a cell shows, as a text. */
  async shown(row: string, field: string): Promise<string> {
    const cell = { viewId: 'grid', rowId: this.id(row), fieldId: this.id(field) };
    return cellText(await this.core.send('GetCell', cell));
  }

  /** The names of a view's rows, in its order. */
  async rows(viewId = 'grid'): Promise<string> {
    const { rows } = await this.core.send('GetDatabase', { value: viewId });
    this.#learnNames();
    return rows.map(({ id }) => this.nameOf(id)).join(' ');
  }

  /** The names of a view's fields, in its order. */
  async fields(viewId = 'grid'): Promise<string> {
    const { items } = await this.core.send('GetFields', { viewId });
    return items.map(({ name }) => name).join(' ');
  }

  /** A board's groups, each with its rows. */
  async groups(viewId: string): Promise<string[]> {
    const { items } = await this.core.send('GetGroups', { value: viewId });
    this.#learnNames();
    return items.map(({ groupName, rows, isVisible }) =>
      [isVisible ? groupName : `(${groupName})`, ...rows.map(({ id }) => this.nameOf(id))].join(' '),
    );
  }

  #learnNames(): void {
    const { store } = this.context;
    const { database } = findView(store, 'grid');
    const [view] = viewsOf(store, database);
    const fields = fieldsOf(store, view!);
    for (const field of fields) {
      this.#names.set(field.id, field.name);
      for (const { id, name } of optionsOf(field)) this.#names.set(id, name);
    }
    const titles = store.rows<{ id: string; title: string | null }>(
      'SELECT id, content AS title FROM rows LEFT JOIN cells ON row = key AND field = ? WHERE database = ? ORDER BY key',
      fields[0]!.key,
      database,
    );
    for (const { id, title } of titles) this.#names.set(id, title ?? 'new');
  }
}

/** What a cell shows, as a text. */
export function cellText({ fieldType, data }: CellPB): string {
  if (data.length === 0) return '';
  switch (fieldType) {
    case FieldType.DateTime: {
      const { date, time, endDate, endTime } = fromBinary(DateCellDataPBSchema, data);
      return [date, time, endDate && '→', endDate, endTime].filter(Boolean).join(' ');
    }
    case FieldType.SingleSelect:
    case FieldType.MultiSelect: {
      const { selectOptions } = fromBinary(SelectOptionCellDataPBSchema, data);
      return selectOptions.map(({ name }) => name).join(', ');
    }
    case FieldType.Checklist: {
      const { options, selectedOptions } = fromBinary(ChecklistCellDataPBSchema, data);
      const done = new Set(selectedOptions.map(({ id }) => id));
      return options.map(({ id, name }) => `${done.has(id) ? 'x' : '-'} ${name}`).join(', ');
    }
    case FieldType.URL: {
      const { content, url } = fromBinary(URLCellDataPBSchema, data);
      return `${content} <${url}>`;
    }
    case FieldType.CreatedTime:
    case FieldType.LastEditedTime:
      return fromBinary(TimestampCellDataPBSchema, data).dateTime;
    default:
      return new TextDecoder().decode(data);
  }
}
