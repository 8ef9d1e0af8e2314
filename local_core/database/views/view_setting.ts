import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  DatabaseLayoutPB,
  type DatabaseLayoutSettingPBSchema,
  type DatabaseViewSettingPBSchema,
} from '~proto/database_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { Store } from '../../store/store.ts';
import { groupingFieldOf } from '../boards/groups.ts';
import { type Field, fieldsOf, firstOfType } from '../fields/field.ts';
import type { DatabaseView } from './database_view.ts';
import { boardSettingOf, calendarSettingOf } from './layouts.ts';

/** All settings of a view. The screens replace what they have by it, so every member is filled. */
export function viewSettingMessage(
  store: Store,
  view: DatabaseView,
): MessageInitShape<typeof DatabaseViewSettingPBSchema> {
  const groupedBy = view.layout === DatabaseLayoutPB.Board && groupingFieldOf(store, view);
  return {
    layoutType: view.layout,
    layoutSetting: layoutSettingMessage(store, view, view.layout),
    filters: {},
    groupSettings: { items: groupedBy ? [{ id: `${view.id}:${groupedBy.id}`, fieldId: groupedBy.id }] : [] },
    sorts: {},
    fieldSettings: {
      items: fieldsOf(store, view).map(({ id, visibility, width }) => ({ fieldId: id, visibility, width })),
    },
  };
}

/** The settings of one layout, which needn't be the one that the view has now. */
export function layoutSettingMessage(
  store: Store,
  view: DatabaseView,
  layout: DatabaseLayoutPB,
): MessageInitShape<typeof DatabaseLayoutSettingPBSchema> {
  const message: MessageInitShape<typeof DatabaseLayoutSettingPBSchema> = { layoutType: layout };
  if (layout === DatabaseLayoutPB.Board) message.board = boardSettingOf(view);
  if (layout === DatabaseLayoutPB.Calendar) {
    message.calendar = { ...calendarSettingOf(view), fieldId: dateFieldOf(store, view)?.id ?? '' };
  }
  return message;
}

/** The field that places the rows on a calendar. One that never was a calendar may have none. */
export function dateFieldOf(store: Store, view: DatabaseView): Field | undefined {
  const fields = fieldsOf(store, view);
  const { fieldId } = calendarSettingOf(view);
  const chosen = fields.find(({ id, fieldType }) => id === fieldId && fieldType === FieldType.DateTime);
  return chosen ?? firstOfType(fields, [FieldType.DateTime]);
}
