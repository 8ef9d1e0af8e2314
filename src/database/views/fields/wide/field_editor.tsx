/*
 * Draws the popover in which a field is renamed, retyped and acted upon. `FieldEditor` follows the
 * field in the database and hands its newest state down to `EditedField`, which keeps the name on
 * top and shows one of two pages below it: the quick actions or the details. Both pages end in the
 * same action rows. Names and types are saved while the popover stays open, whereas inserting,
 * hiding, copying and moving close it.
 */
import { type RefObject, useRef, useState } from 'react';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { MenuRow } from '~/ui_kit/wide/menu_row.tsx';
import type { FieldType } from '~proto/field_pb.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import { saveField } from '../../../core/fields/save_field.ts';
import { createTextField } from '../create_text_field.ts';
import { type FieldAction, fieldActions } from '../field_actions.ts';
import { unnamedFieldName } from '../field_types.ts';
import { openMoveField } from '../move_field.ts';
import { NameInput } from '../name_input.tsx';
import { type Neighbor, placesBeside } from '../neighbor.ts';
import { SpacedDivider } from '../spaced_divider.tsx';
import { useField } from '../use_field.ts';
import { useFieldChanges } from '../use_field_changes.ts';
import css from './field_editor.module.css';
import { FieldTypeRow } from './field_type_row.tsx';
import { typeRows } from './type_rows.tsx';

export interface FieldEditorProps {
  readonly database: DatabaseController;
  readonly fieldId: string;
  /** What is done to a field most, or all that can be changed of it. */
  readonly page: 'actions' | 'details';
  /** Whether nobody has named the field yet. */
  readonly isNew: boolean;
}

/** Changes a field beside its name. It closes when the field is gone, whoever has deleted it. */
export function FieldEditor({ database, fieldId, ...opened }: FieldEditorProps) {
  const field = useField(database, fieldId);
  // Without a field nothing is drawn, so everything below can rely on `info`.
  return field && <EditedField {...opened} database={database} info={field} />;
}

interface EditedFieldProps extends Pick<FieldEditorProps, 'page' | 'isNew'> {
  readonly database: DatabaseController;
  readonly info: FieldInfo;
}

/**
 * `page` only says where to begin. From the actions one gets to the details, and no row leads
 * back.
 */
function EditedField({ database, info, page: firstPage, isNew }: EditedFieldProps) {
  const { viewId } = database;
  const { id: fieldId, name } = info.field;
  const place = { viewId, fieldId };
  const popover = usePage();
  const editor = useRef<HTMLDivElement>(null);
  const [page, setPage] = useState(firstPage);
  // Kept here rather than in the details, because a name may be typed while the actions are still
  // shown. It is a ref, since it is read only at the moment when a type is chosen and nothing
  // drawn depends on it.
  const isNamed = useRef(!isNew);
  // An emptied name is replaced by the one that the field's type gives, so no field is saved
  // without a name.
  const rename = (name: string) => {
    isNamed.current = true;
    return runCommand(saveField(place, { name: name || unnamedFieldName(info.field.fieldType) }));
  };
  // The name stands first in the editor and is there on both pages, so its input is the first one
  // found and outlives the change of page.
  const showDetails = () => {
    // The row that was chosen goes, and the focus would go with it.
    editor.current!.querySelector('input')!.focus();
    setPage('details');
  };
  return (
    <div ref={editor} className={css.editor} data-page={page}>
      <NameInput
        className={css.name}
        label={t('grid.field.name')}
        name={name}
        place={{ kind: 'fieldName', ...place }}
        takesFocus
        isReplaced={isNew}
        onChanged={rename}
        onSubmitted={() => void popover.close()}
      />
      {page === 'actions' ? (
        <>
          <MenuRow icon="16x/m_field_edit" title={t('grid.field.editProperty')} onTap={showDetails} />
          <InsertRows database={database} info={info} />
          <ActionRows database={database} info={info} />
        </>
      ) : (
        <DetailRows database={database} info={info} isNamed={isNamed} />
      )}
    </div>
  );
}

interface RowsProps {
  readonly database: DatabaseController;
  readonly info: FieldInfo;
}

/** The type of a field and all that people set of it. The first field always holds text. */
function DetailRows({ database, info, isNamed }: RowsProps & { isNamed: RefObject<boolean> }) {
  const { id: fieldId, isPrimary } = info.field;
  const place = { viewId: database.viewId, fieldId };
  // The type and its settings are both drawn from `values` and both written through `change`, so
  // choosing a type also swaps the rows below it.
  const [values, change] = useFieldChanges(place, info.field);
  // Until somebody names it, a new field is called like its type.
  const changeType = (type: FieldType) =>
    void change(isNamed.current ? { type } : { type, name: unnamedFieldName(type) });
  // Undefined for a type without settings. The section is then left out together with its divider.
  const TypeRows = typeRows[values.type];
  // Leaves out the actions too, not just the choice of a type. It has to stay below the hooks,
  // which must run in the same order at each drawing.
  if (isPrimary) return <FieldTypeRow type={values.type} />;
  return (
    <>
      <FieldTypeRow type={values.type} onChanged={changeType} />
      <SpacedDivider space={4} />
      {TypeRows && (
        <>
          <div className={css.settings}>
            <TypeRows values={values} place={place} onChanged={change} />
          </div>
          <SpacedDivider space={4} />
        </>
      )}
      <ActionRows database={database} info={info} />
    </>
  );
}

function ActionRows({ database, info }: RowsProps) {
  const popover = usePage();
  // Taken by position, so the order in which `fieldActions` gives them matters here.
  const [hide, copy, end] = fieldActions(database.viewId, info);
  const move: FieldAction = {
    icon: '16x/drag_element',
    title: t('button.move'),
    run: () => void openMoveField(database, info),
  };
  // An action that asks first leaves the popover open, because the answer may be no. After a yes
  // the field is gone, and that closes it. Other actions close it before they run, so that "Move",
  // for one, can open its own dialog.
  const choose = ({ asksFirst, run }: FieldAction) => {
    if (!asksFirst) void popover.close();
    run();
  };
  // The icon serves as the key and must therefore differ among the rows. The first field has them
  // all disabled.
  return [hide, copy, move, end].map((action) => (
    <MenuRow
      key={action.icon}
      icon={action.icon}
      title={action.title}
      isDangerous={action.asksFirst}
      disable={info.field.isPrimary}
      onTap={() => choose(action)}
    />
  ));
}

/** A new field stands there at once, as a text. Whoever has opened the popover gets its id. */
function InsertRows({ database, info }: RowsProps) {
  // The popover is closed with a promise, not with an id: it goes at once, while the field is
  // still being made, and whoever awaits its result waits for the id as well.
  const popover = usePage<Promise<string | undefined>>();
  // A side where no field may stand has no neighbour, as the left of the first field. Its row is
  // disabled then, which is why the `!` below holds.
  const [left, right] = placesBeside(info.field);
  const insert = (neighbor: Neighbor) => void popover.close(createTextField(database.viewId, neighbor));
  return (
    <>
      <MenuRow
        icon="16x/m_filed_insert_left"
        title={t('grid.field.insertLeft')}
        disable={!left}
        onTap={() => insert(left!)}
      />
      <MenuRow
        icon="16x/m_filed_insert_right"
        title={t('grid.field.insertRight')}
        disable={!right}
        onTap={() => insert(right!)}
      />
    </>
  );
}
