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
import { type Say, speaker } from '../../texts/texts.ts';
import { groupingTypes, updateGroups } from '../boards/groups.ts';
import { fieldsOf, firstOfType } from '../fields/field.ts';
import { addField, type NewField } from '../fields/new_field.ts';
import { type DatabaseView, viewsOf } from './database_view.ts';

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

/**
 * Sees to it that each board of a database has a field that groups it, with its groups, and each calendar
 * one that places its rows. Comes after every change of the views, the fields or their options. Gives the
 * ids of the fields that had to be made.
 */
export function completeLayouts(store: Store, database: number): string[] {
  const made: string[] = [];
  const take = (view: DatabaseView, types: readonly FieldType[], otherwise: (say: Say) => NewField) => {
    const field = firstOfType(fieldsOf(store, view), types);
    if (field) return field;
    made.push(addField(store, database, otherwise(speaker(store))).id);
    return firstOfType(fieldsOf(store, view), types)!;
  };

  for (const view of viewsOf(store, database)) {
    const fields = fieldsOf(store, view);
    if (view.layout === DatabaseLayoutPB.Board) {
      let field = fields.find(({ key }) => key === view.groupingField);
      if (!field || !groupingTypes.includes(field.fieldType)) {
        field = take(view, groupingTypes, newStatusField);
        store.run('UPDATE database_views SET grouping_field = ? WHERE key = ?', field.key, view.key);
      }
      updateGroups(store, view, field);
    }
    if (view.layout === DatabaseLayoutPB.Calendar) {
      const setting = calendarSettingOf(view);
      if (fields.find(({ id }) => id === setting.fieldId)?.fieldType !== FieldType.DateTime) {
        const { id } = take(view, [FieldType.DateTime], newDateField);
        const firstDayOfWeek = view.calendarSetting ? setting.firstDayOfWeek : weekStart(appWriting(store));
        saveCalendarSetting(store, view, { ...setting, fieldId: id, firstDayOfWeek });
      }
    }
  }
  return made;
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
