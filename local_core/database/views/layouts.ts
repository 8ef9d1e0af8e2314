import { create, fromBinary } from '@bufbuild/protobuf';
import { weekStart } from '~/base/week_start.ts';
import { writeTypeOption } from '~/bridge/protocol/type_options.ts';
import {
  type BoardLayoutSettingPB,
  BoardLayoutSettingPBSchema,
  type CalendarLayoutSettingPB,
  CalendarLayoutSettingPBSchema,
  DatabaseLayoutPB,
} from '~proto/database_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { encode } from '../../engine/encoded.ts';
import { newId } from '../../engine/ids.ts';
import { appWriting } from '../../settings/app_language.ts';
import type { Store } from '../../store/store.ts';
import type { Say } from '../../texts/texts.ts';
import { groupingFieldOf, groupingTypes, updateGroups } from '../boards/groups.ts';
import { type Field, fieldsOf, firstOfType } from '../fields/field.ts';
import type { NewField } from '../fields/new_field.ts';
import { type DatabaseView, isInTrash, viewsOf } from './database_view.ts';

export function boardSettingOf({ boardSetting }: DatabaseView): BoardLayoutSettingPB {
  return fromBinary(BoardLayoutSettingPBSchema, boardSetting ?? new Uint8Array());
}

export function calendarSettingOf({ calendarSetting }: DatabaseView): CalendarLayoutSettingPB {
  return calendarSetting
    ? fromBinary(CalendarLayoutSettingPBSchema, calendarSetting)
    : create(CalendarLayoutSettingPBSchema, { showWeekends: true });
}

export function saveCalendarSetting(
  store: Store,
  view: DatabaseView,
  setting: CalendarLayoutSettingPB,
): void {
  const record = encode(CalendarLayoutSettingPBSchema, setting);
  store.run('UPDATE database_views SET calendar_setting = ? WHERE key = ?', record, view.key);
}

/** The field that groups a board or places the rows of a calendar. Undefined for grids, and when the field is gone. */
export function arrangingField(store: Store, view: DatabaseView): Field | undefined {
  if (view.layout === DatabaseLayoutPB.Board) return groupingFieldOf(store, view);
  if (view.layout !== DatabaseLayoutPB.Calendar) return undefined;
  const { fieldId } = calendarSettingOf(view);
  return fieldsOf(store, view).find(
    ({ id, fieldType }) => id === fieldId && fieldType === FieldType.DateTime,
  );
}

/**
 * Sees to it that each board of a database has a field that groups it, with its groups, and each calendar one that
 * places its rows, as far as there is a fitting one. Comes after every change of the views, the fields or their options.
 * A view in the trash takes no other field than its own.
 */
export function completeLayouts(store: Store, database: number): void {
  for (const view of viewsOf(store, database)) {
    const isBoard = view.layout === DatabaseLayoutPB.Board;
    if (!isBoard && view.layout !== DatabaseLayoutPB.Calendar) continue;
    const present = arrangingField(store, view);
    const types = isBoard ? groupingTypes : [FieldType.DateTime];
    const field = present ?? (isInTrash(store, view) ? undefined : firstOfType(fieldsOf(store, view), types));
    if (!field) continue;
    if (isBoard) {
      store.run('UPDATE database_views SET grouping_field = ? WHERE key = ?', field.key, view.key);
      updateGroups(store, view, field);
    } else if (!present) {
      const setting = calendarSettingOf(view);
      const firstDayOfWeek = view.calendarSetting ? setting.firstDayOfWeek : weekStart(appWriting(store));
      saveCalendarSetting(store, view, { ...setting, fieldId: field.id, firstDayOfWeek });
    }
  }
}

export const newDateField = (say: Say): NewField => ({ fieldType: FieldType.DateTime, name: say('Date') });

export const newStatusField = (say: Say): NewField => ({
  fieldType: FieldType.SingleSelect,
  name: say('Status'),
  option: writeTypeOption(FieldType.SingleSelect, {
    options: [
      { id: newId(), name: say('To do'), color: SelectOptionColorPB.LightPink },
      { id: newId(), name: say('In progress'), color: SelectOptionColorPB.Yellow },
      { id: newId(), name: say('Done'), color: SelectOptionColorPB.Green },
    ],
  }),
});
