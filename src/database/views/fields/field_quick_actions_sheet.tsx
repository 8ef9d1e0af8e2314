/*
 * Draws the sheet of quick actions for a field and opens it. The sheet takes the field from the
 * database by its id, while openFieldActions reads the title from the state once, at the moment of
 * opening. A new name is saved from within the sheet; hiding, copying and inserting close it, and
 * editing puts a page on top without closing it.
 */
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { saveField } from '../../core/fields/save_field.ts';
import { FieldActionTile, FieldActionTiles } from './field_action_tiles.tsx';
import { pushEditPropertyPage, showMobileCreateFieldSheet } from './field_pages.ts';
import css from './fields.module.css';
import { type Neighbor, placesBeside } from './neighbor.ts';
import { PropertyNameField } from './property_name_field.tsx';
import { useField } from './use_field.ts';

interface FieldQuickActionsSheetProps {
  readonly database: DatabaseController;
  readonly fieldId: string;
}

/** What is done to a field most: another name, neighbours, hiding, a copy, its end; and the way to all the rest. */
function FieldQuickActionsSheet({ database, fieldId }: FieldQuickActionsSheetProps) {
  const { viewId } = database;
  const place = { viewId, fieldId };
  const page = usePage();
  const field = useField(database, fieldId);
  // Without a field there is nothing to act on, so the sheet stays empty. This has to come after
  // the hooks, which must run in the same order on each render.
  if (!field) return null;
  const { name, fieldType } = field.field;
  // Called while drawing, this only builds the handler for one side; the tap runs it. Neither
  // promise is awaited, so the types open without waiting for this sheet to be gone.
  const insert = (neighbor: Neighbor) => () => {
    void page.close();
    void showMobileCreateFieldSheet(viewId, neighbor);
  };
  // Either place may be missing, and its tile is then left out. The insert tiles are passed as
  // children, so they remain even for a primary field, where hide, copy and delete fall away.
  const [left, right] = placesBeside(field.field);
  return (
    <div className={css.groups}>
      <PropertyNameField
        type={fieldType}
        name={name}
        place={place}
        onChanged={(name) => runCommand(saveField(place, { name }))}
        onSubmitted={() => void page.close()}
      />
      <div>
        <FieldActionTile
          icon="16x/m_field_edit"
          title={t('grid.field.editProperty')}
          isFirst
          onTap={() => pushEditPropertyPage(place)}
        />
        <FieldActionTiles viewId={viewId} field={field} isFirst={false} onChosen={() => void page.close()}>
          {left && (
            <FieldActionTile
              icon="16x/m_filed_insert_left"
              title={t('grid.field.insertLeft')}
              onTap={insert(left)}
            />
          )}
          {right && (
            <FieldActionTile
              icon="16x/m_filed_insert_right"
              title={t('grid.field.insertRight')}
              onTap={insert(right)}
            />
          )}
        </FieldActionTiles>
      </div>
    </div>
  );
}

/** Opens what can be done to a field, and stays open while its page lies over it. */
export const openFieldActions = (props: FieldQuickActionsSheetProps): Promise<void> =>
  openSheet(() => <FieldQuickActionsSheet {...props} />, {
    title: props.database.state.fields.find(({ field }) => field.id === props.fieldId)?.field.name,
    withDragHandle: true,
  });
