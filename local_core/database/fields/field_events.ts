/*
 * Answers the screens' requests about the fields of a database. A handler finds the view by its
 * id, then looks for a field among those of that view, so an id from another database is refused
 * as not found. Handlers that change something check the request first, write to the store next
 * and post to the screens last, so that what is posted is read from the finished state. Names,
 * types and options belong to the field and show in every view, while order, visibility and width
 * are kept for each view in view_fields.
 */
import { ErrorCode } from '~proto/envelope_pb.ts';
import { type FieldIdPB, FieldType, FieldVisibilityPB } from '~proto/field_pb.ts';
import type { Handlers } from '../../engine/handlers.ts';
import { checkShort } from '../../engine/length_limits.ts';
import { refuse } from '../../engine/refusal.ts';
import { postField, postFields } from '../announcements.ts';
import { findView, isInTrash, viewsOf } from '../views/database_view.ts';
import { rememberArrangements, restoreArrangements } from '../views/former_arrangements.ts';
import { watchLayouts } from '../views/layout_watch.ts';
import { arrangingField, completeLayouts } from '../views/layouts.ts';
import { changeType } from './change_type.ts';
import { copyField } from './copy_field.ts';
import { type Field, fieldAmong, fieldMessage, fieldsOf, findField, removeField } from './field.ts';
import { checkOption } from './field_kinds.ts';
import { indexAt, moveField } from './field_order.ts';
import { addField } from './new_field.ts';
import { changeTypeOption } from './select_options.ts';

export const fieldEvents: Handlers = {
  GetFields({ store }, { viewId, fieldIds }) {
    const view = findView(store, viewId);
    // With ids given, the answer follows their order and not the view's.
    return { items: asked(fieldsOf(store, view), fieldIds?.items).map(fieldMessage) };
  },

  GetPrimaryField({ store }, { value }) {
    // The primary field has the lowest place in each view, because moveField puts no other field
    // at index 0. The assertion relies on a view having at least that field.
    return fieldMessage(fieldsOf(store, findView(store, value))[0]!);
  },

  GetArrangedViews({ store }, { viewId, fieldId }) {
    const view = findView(store, viewId);
    const { key } = findField(store, view, fieldId);
    // Fields are compared by key, since arrangingField may give none for a view. Views in the
    // trash are left out.
    const arranged = viewsOf(store, view.database).filter(
      (each) => arrangingField(store, each)?.key === key && !isInTrash(store, each),
    );
    return { items: arranged.map(({ id }) => id) };
  },

  CreateField(context, { viewId, fieldType, fieldName, typeOptionData, fieldPosition }) {
    const { store } = context;
    const view = findView(store, viewId);
    // A numeric enum gives undefined for a number that it has no member for, which is how unknown
    // types are caught.
    if (FieldType[fieldType] === undefined)
      refuse(ErrorCode.InvalidParams, 'There is no such type of field.');
    // Found before the field is added, so that an unknown neighbour is refused while nothing has
    // been written yet.
    const index = indexAt(store, view, fieldPosition);
    // Without an option from the screen this stays undefined. An empty array is truthy and is
    // still checked.
    const option = typeOptionData && checkOption(fieldType, typeOptionData);
    const field = addField(store, view.database, { fieldType, name: fieldName, option });
    // The new field is in the other views too, but only this view's order follows the wish of the
    // screen.
    moveField(store, view, field, index);
    postFields(context, view.database, { inserted: [field.id] });
    // Read again, because the message needs the width and visibility of the view as well.
    return fieldMessage(findField(store, view, field.id));
  },

  UpdateField(context, { viewId, fieldId, name, desc, frozen, visibility, width }) {
    const { store } = context;
    const view = findView(store, viewId);
    const field = findField(store, view, fieldId);
    // A request that has a name besides one of these is refused as a whole, and the name stays as
    // it was.
    if ([desc, frozen, visibility, width].some((member) => member !== undefined)) {
      refuse(ErrorCode.NotSupportYet, 'Only the name of a field can be changed this way.');
    }
    // Empty while the user is typing another one.
    if (name !== undefined)
      store.run('UPDATE fields SET name = ? WHERE key = ?', checkShort(name), field.key);
    postField(context, view, field.id);
  },

  UpdateFieldTypeOption(context, { viewId, fieldId, typeOptionData }) {
    const view = findView(context.store, viewId);
    const field = findField(context.store, view, fieldId);
    // The option in use goes along as the former one, so that the check can compare the two.
    const option = checkOption(field.fieldType, typeOptionData, field.typeOptionData);
    // Groups are posted by the returned function, after the field itself has been posted.
    const postGroups = changeTypeOption(context, view, field, option);
    postField(context, view, field.id);
    postGroups();
  },

  UpdateFieldType(context, { viewId, fieldId, fieldType }) {
    const { store } = context;
    const view = findView(store, viewId);
    const field = findField(store, view, fieldId);
    if (field.isPrimary) refuse(ErrorCode.FieldInvalidOperation, 'The first field always holds text.');
    if (FieldType[fieldType] === undefined)
      refuse(ErrorCode.InvalidParams, 'There is no such type of field.');
    // Called before anything changes. The function it returns posts the layouts at the very end,
    // once all is written.
    const postLayouts = watchLayouts(context, view.database, field);
    let deleted: string[] = [];
    let emptiedCells = 0;
    // Choosing the same type again writes no cells and answers with 0 emptied cells, but the posts
    // below still go out.
    if (fieldType !== field.fieldType) {
      // Has to come before changeType, while the field still has its former type in the store.
      rememberArrangements(store, view.database, field);
      emptiedCells = changeType(store, view, field, fieldType);
      deleted = restoreArrangements(store, view.database, field, fieldType);
    }
    completeLayouts(store, view.database);
    postFields(context, view.database, { deleted });
    postField(context, view, field.id);
    postLayouts();
    return { emptiedCells };
  },

  DeleteField(context, { viewId, fieldId }) {
    const { store } = context;
    const view = findView(store, viewId);
    const field = findField(store, view, fieldId);
    // It holds the rows' titles, and no phone screen could bring it back.
    if (field.isPrimary) refuse(ErrorCode.FieldInvalidOperation, "The first field can't be deleted.");
    const postLayouts = watchLayouts(context, view.database);
    // Boards grouped by this field have no grouping field from here on, so completeLayouts has to
    // follow and not precede this.
    removeField(store, field);
    completeLayouts(store, view.database);
    postFields(context, view.database, { deleted: [field.id] });
    postLayouts();
  },

  DuplicateField(context, { viewId, fieldId }) {
    const { store } = context;
    const view = findView(store, viewId);
    const field = findField(store, view, fieldId);
    // The copy of the primary field is an ordinary one. The row distance stays 0, so the copied
    // cells lie in the same rows.
    const copy = copyField(store, view.database, { ...field, isPrimary: 0 });
    for (const each of viewsOf(store, view.database)) {
      // Each view has its own order, so the place is looked up in each. In "Name Status Date" the
      // original is at 1 and its copy goes to 2.
      const original = fieldsOf(store, each).findIndex(({ key }) => key === field.key);
      moveField(store, each, copy, original + 1);
    }
    postFields(context, view.database, { inserted: [copy.id] });
  },

  MoveField(context, { viewId, fromFieldId, toFieldId }) {
    const { store } = context;
    const view = findView(store, viewId);
    const field = findField(store, view, fromFieldId);
    const target = findField(store, view, toFieldId);
    if (field.isPrimary) refuse(ErrorCode.FieldInvalidOperation, 'The first field always comes first.');
    const order = fieldsOf(store, view);
    // The index is counted with the moved field still in place, but moveField takes it out first.
    // Moving down therefore ends behind the target and moving up ends before it. In "Name Status
    // Date Last", Status moved to Last goes to index 3, which is the end.
    moveField(
      store,
      view,
      field,
      order.findIndex(({ key }) => key === target.key),
    );
    // There is no message for a move.
    const index = fieldsOf(store, view).findIndex(({ key }) => key === field.key);
    // Told as a deletion and an insertion of the same id, to this view alone. The index is read
    // after the move, since a target at 0 becomes 1.
    context.post('DidUpdateFields', viewId, {
      viewId,
      deletedFields: [{ fieldId: field.id }],
      insertedFields: [{ field: fieldMessage(field), index }],
    });
  },

  GetFieldSettings({ store }, { viewId, fieldIds }) {
    return { items: asked(fieldsOf(store, findView(store, viewId)), fieldIds?.items).map(settingMessage) };
  },

  GetAllFieldSettings({ store }, { value }) {
    return { items: fieldsOf(store, findView(store, value)).map(settingMessage) };
  },

  UpdateFieldSettings(context, { viewId, fieldId, visibility, width }) {
    const { store } = context;
    const view = findView(store, viewId);
    const field = findField(store, view, fieldId);
    // Other settings of the primary field, such as its width, can be changed.
    if (visibility === FieldVisibilityPB.AlwaysHidden && field.isPrimary)
      refuse(ErrorCode.FieldInvalidOperation, "The first field can't be hidden.");
    // Only missing members keep their present value. A width of 0 counts as given and is refused
    // below.
    const setting = { ...field, visibility: visibility ?? field.visibility, width: width ?? field.width };
    if (FieldVisibilityPB[setting.visibility] === undefined || setting.width <= 0) {
      refuse(ErrorCode.InvalidParams, "A field can't be shown like this.");
    }
    const sql = 'UPDATE view_fields SET visibility = ?, width = ? WHERE view = ? AND field = ?';
    store.run(sql, setting.visibility, setting.width, view.key, field.key);
    context.post('DidUpdateFieldSettings', viewId, settingMessage(setting));
  },
};

/**
 * Gives the visibility as the enum member, where fieldMessage only tells whether the field is
 * shown.
 */
const settingMessage = ({ id, visibility, width }: Field) => ({ fieldId: id, visibility, width });

/** The fields in the order asked for; all of them when none is named. */
function asked(fields: Field[], ids: readonly FieldIdPB[] | undefined): Field[] {
  if (!ids?.length) return fields;
  // One unknown id refuses the whole request, and an id named twice gives its field twice.
  return ids.map(({ fieldId }) => fieldAmong(fields, fieldId));
}
