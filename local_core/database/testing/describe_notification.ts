/*
 * Turns a posted notification into one line of text, so that tests can compare it with a plain
 * string. The head is made of the kind and its target; a describer for that kind, if there is one,
 * adds the details. Ids are put through a function of the caller, which lets lines show names
 * instead of ids that differ from run to run.
 */
import type { NotificationKind, NotificationOf } from '~/bridge/protocol/notifications.ts';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { FieldVisibilityPB } from '~proto/field_pb.ts';
import type { GroupPB } from '~proto/filter_sort_group_pb.ts';
import type { InsertedRowPB } from '~proto/row_pb.ts';
import type { Notification } from '../../testing/core_client.ts';

/**
 * Tied to each kind's own payload, so a describer that reads a wrong member doesn't compile. Kinds
 * may be left out; their line is then the head alone.
 */
type Describers = {
  [Kind in NotificationKind]?: (payload: NotificationOf<Kind>, name: (id: string) => string) => string[];
};

/** A line for a notification: its kind, whom it is for, and what came (+), went (-) or changed (~). */
export function describeNotification(
  { kind, id, payload }: Notification,
  name: (id: string) => string,
): string {
  // The compiler can't tell that the describer found by kind fits this payload, hence the cast.
  const describe = describers[kind] as
    | ((payload: unknown, name: (id: string) => string) => string[])
    | undefined;
  // An id may be made of several, joined by colons; each part is named by itself.
  const target = id.split(':').map(name).join(':');
  return [`${kind.replace('DidUpdate', '')} @${target}`, ...(describe?.(payload, name) ?? [])].join(' ');
}

const describers: Describers = {
  DidUpdateFields: ({ insertedFields, deletedFields, updatedFields }, name) => [
    ...deletedFields.map(({ fieldId }) => `-${name(fieldId)}`),
    ...insertedFields.map(({ field, index }) => `+${field!.name}#${index}`),
    ...updatedFields.map((field) => `~${field.name}`),
  ],
  DidUpdateFieldSettings: ({ fieldId, visibility, width }, name) => [
    `~${name(fieldId)} ${FieldVisibilityPB[visibility]} ${width}`,
  ],
  // Deleted rows come first, then inserted and updated ones, whatever their order in the payload.
  // An updated row shows 'meta' if its meta came along, otherwise the names of the changed fields,
  // joined by commas.
  DidUpdateViewRows: ({ insertedRows, deletedRows, updatedRows }, name) => [
    ...deletedRows.map((id) => `-${name(id)}`),
    ...insertedRows.map(inserted(name)),
    ...updatedRows.map(
      ({ rowId, fieldIds, rowMeta }) => `~${name(rowId)}(${rowMeta ? 'meta' : fieldIds.map(name)})`,
    ),
  ],
  DidReorderSingleRow: ({ rowId, oldIndex, newIndex }, name) => [`${name(rowId)} ${oldIndex}→${newIndex}`],
  DidUpdateNumOfGroups: ({ insertedGroups, deletedGroups, updateGroups }, name) => [
    ...deletedGroups.map((id) => `-${name(id)}`),
    ...insertedGroups.map(({ group, index }) => `+${groupText(group!, name)}#${index}`),
    ...updateGroups.map((group) => `~${groupText(group, name)}`),
  ],
  DidGroupByField: ({ initialGroups }, name) => initialGroups.map((group) => groupText(group, name)),
  DidUpdateGroupRow: ({ insertedRows, deletedRows, updatedRows }, name) => [
    ...deletedRows.map((id) => `-${name(id)}`),
    ...insertedRows.map(inserted(name)),
    ...updatedRows.map(({ id }) => `~${name(id)}`),
  ],
  DidUpdateLayoutSettings: ({ layoutType, calendar }, name) => [
    DatabaseLayoutPB[layoutType]!,
    ...(calendar ? [name(calendar.fieldId)] : []),
  ],
};

/**
 * Takes the naming function first, so that the result can be handed to map. A new row at index 3
 * gives '+new#3!', one that isn't new has no exclamation mark.
 */
const inserted =
  (name: (id: string) => string) =>
  ({ rowMeta, index, isNew }: InsertedRowPB) =>
    `+${name(rowMeta!.id)}#${index}${isNew ? '!' : ''}`;

function groupText({ groupName, rows, isVisible }: GroupPB, name: (id: string) => string): string {
  const text = `${groupName}[${rows.map(({ id }) => name(id)).join(' ')}]`;
  // A hidden group stands in parentheses: 'Done[A B]' becomes '(Done[A B])'.
  return isVisible ? text : `(${text})`;
}
