/*
 * Draws the page on which one field is changed, found by the view_id and field_id in the page's
 * address. The screen gets the database, WhenOpen stands between it and the field, and EditedField
 * looks the field up before FieldEditor takes over. There the values come from useFieldChanges,
 * and edits go back through the function it returns beside them.
 */
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { FieldInfo } from '../../core/fields/field_info.ts';
import { useDatabase } from '../../core/use_database.ts';
import { WhenOpen } from '../when_open.tsx';
import { FieldActionTile, FieldActionTiles } from './field_action_tiles.tsx';
import { FieldPage } from './field_page.tsx';
import { MobileFieldEditor } from './mobile_field_editor.tsx';
import { openMoveField } from './move_field.ts';
import { useField } from './use_field.ts';
import { useFieldChanges } from './use_field_changes.ts';

/** All that can be changed of a field. Each change is stored as it is made. */
export function MobileEditPropertyScreen() {
  const { parameters } = usePage();
  const database = useDatabase(parameters.get('view_id') ?? '');
  return (
    <FieldPage bar={<NuvexAppBar titleText={t('grid.field.editProperty')} />}>
      <WhenOpen database={database}>
        <EditedField database={database} fieldId={parameters.get('field_id') ?? ''} />
      </WhenOpen>
    </FieldPage>
  );
}

interface EditedFieldProps {
  readonly database: DatabaseController;
  readonly fieldId: string;
}

function EditedField({ database, fieldId }: EditedFieldProps) {
  const field = useField(database, fieldId);
  // Nothing is drawn when no field is found. FieldEditor is a component of its own so that its
  // hooks run only with a field that exists.
  return field && <FieldEditor database={database} field={field} />;
}

function FieldEditor({ database, field }: { database: DatabaseController; field: FieldInfo }) {
  const page = usePage();
  const { viewId } = database;
  const { id: fieldId, isPrimary } = field.field;
  const place = { viewId, fieldId };
  const [values, change] = useFieldChanges(place, field.field);
  // Hiding and copying close the page through onChosen, while the tile for moving doesn't call it.
  // For a primary field FieldActionTiles gives back only its children, and there are none here, so
  // the tile for moving is missing too.
  return (
    <MobileFieldEditor values={values} place={place} isPrimary={isPrimary} onChanged={change}>
      <FieldActionTiles
        viewId={viewId}
        field={field}
        onChosen={() => void page.close()}
        beforeEnd={
          <FieldActionTile
            icon="16x/drag_element"
            title={t('button.move')}
            onTap={() => void openMoveField(database, field)}
          />
        }
      />
    </MobileFieldEditor>
  );
}
