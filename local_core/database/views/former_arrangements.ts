import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { Store } from '../../store/store.ts';
import { speaker } from '../../texts/texts.ts';
import { type Group, groupingTypes, groupsOf, saveGroups } from '../boards/groups.ts';
import { type Field, fieldsOf, removeField } from '../fields/field.ts';
import { optionsOf } from '../fields/kinds/select.ts';
import type { NewField } from '../fields/new_field.ts';
import { type DatabaseView, viewsOf } from './database_view.ts';
import {
  arrangingField,
  calendarSettingOf,
  newDateField,
  newStatusField,
  saveCalendarSetting,
} from './layouts.ts';

const viewsBy = (store: Store, database: number, field: Field): DatabaseView[] =>
  viewsOf(store, database).filter((view) => arrangingField(store, view)?.key === field.key);

/** Called before a field gets another type: its boards and calendars will need another field. */
export function rememberArrangements(store: Store, database: number, field: Field): void {
  for (const view of viewsBy(store, database, field)) {
    const groups = view.layout === DatabaseLayoutPB.Board ? groupsOf(store, view, field) : [];
    store.run(
      `INSERT OR REPLACE INTO former_arrangements (view, field, type, groups, place)
       SELECT ?1, ?2, ?3, ?4, ifnull(max(place), 0) + 1 FROM former_arrangements WHERE view = ?1`,
      view.key,
      field.key,
      field.fieldType,
      JSON.stringify(groups),
    );
  }
}

/** Remembers that a field was made for views that had lost theirs. */
export function rememberStandIn(store: Store, database: number, { key }: Pick<Field, 'key'>): void {
  for (const view of viewsOf(store, database)) {
    if (arrangingField(store, view)?.key !== key) continue;
    store.run(
      'UPDATE former_arrangements SET stand_in = ? WHERE view = ? AND stand_in IS NULL',
      key,
      view.key,
    );
  }
}

/**
 * Called once the type of a field has changed. Boards and calendars that used the field when it had this type before
 * use it again, with the groups of that time. A board also takes it back when it had another type that can group,
 * unless somebody has used the field made in its place. Returns the ids of such stand-ins that nobody has used, and
 * that are deleted now.
 */
export function restoreArrangements(store: Store, database: number, field: Field, type: FieldType): string[] {
  const standIns = new Set<number>();
  for (const view of viewsOf(store, database)) {
    const isBoard = view.layout === DatabaseLayoutPB.Board;
    if (isBoard ? !groupingTypes.includes(type) : type !== FieldType.DateTime) continue;
    const formers = store.rows<{ type: FieldType; groups: string; standIn: number | null }>(
      `SELECT type, groups, stand_in AS standIn FROM former_arrangements WHERE view = ? AND field = ?
       ORDER BY place`,
      view.key,
      field.key,
    );
    const present = arrangingField(store, view);
    const former =
      formers.find((each) => each.type === type) ??
      formers.find(({ standIn }) => !present || (standIn === present.key && isUntouched(store, present)));
    if (!former) continue;
    forgetLaterOnes(store, view, field);
    if (isBoard) {
      store.run('UPDATE database_views SET grouping_field = ? WHERE key = ?', field.key, view.key);
      saveGroups(store, view, JSON.parse(former.groups) as Group[]);
    } else if (view.layout === DatabaseLayoutPB.Calendar) {
      saveCalendarSetting(store, view, { ...calendarSettingOf(view), fieldId: field.id });
    }
    for (const { standIn } of formers) if (standIn !== null) standIns.add(standIn);
  }
  store.run('DELETE FROM former_arrangements WHERE field = ? AND type = ?', field.key, type);

  const views = viewsOf(store, database);
  const used = new Set(views.map((view) => arrangingField(store, view)?.key));
  const unused = fieldsOf(store, views[0]!).filter(
    (each) => standIns.has(each.key) && !used.has(each.key) && isUntouched(store, each),
  );
  for (const field of unused) removeField(store, field);
  return unused.map(({ id }) => id);
}

/** Forgets the fields that the view used after this one: they only stood in for it. */
function forgetLaterOnes(store: Store, view: DatabaseView, field: Field): void {
  store.run(
    `DELETE FROM former_arrangements WHERE view = ?1 AND field <> ?2
       AND place > (SELECT min(place) FROM former_arrangements WHERE view = ?1 AND field = ?2)`,
    view.key,
    field.key,
  );
}

/** Somebody has chosen a field: no former one takes its place any more. */
export function forgetArrangements(store: Store, view: DatabaseView): void {
  store.run('DELETE FROM former_arrangements WHERE view = ?', view.key);
}

/** Whether a field is still as it was made, and empty in every row. */
function isUntouched(store: Store, field: Field): boolean {
  const make = field.fieldType === FieldType.DateTime ? newDateField : newStatusField;
  const made: NewField = make(speaker(store));
  if (field.fieldType !== made.fieldType || field.name !== made.name) return false;
  if (store.value('SELECT 1 FROM cells WHERE field = ? LIMIT 1', field.key) !== undefined) return false;
  const namesOf = (option: Uint8Array | undefined) =>
    option && optionsOf({ ...field, typeOptionData: option }).map(({ name }) => name);
  return made.option === undefined || `${namesOf(made.option)}` === `${namesOf(field.typeOptionData)}`;
}
