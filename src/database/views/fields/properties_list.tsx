/*
 * Shows the fields of a view in a sheet of nearly full height, where they can be reordered, shown,
 * hidden or opened for editing. The database is looked up by the view's id, and the list is drawn
 * from the fields in its state. The first field is split off and drawn above the list that can be
 * reordered, so it can't be dragged and nothing can be dropped before it. Moves and switches go
 * straight to the database or the field actions, and no copy of the order is kept here.
 */
import { useCallback } from 'react';
import { useStore } from '~/base/react.ts';
import { ReorderList } from '~/ui_kit/drag/reorder_list.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { OptionTileSwitch } from '~/ui_kit/option_tile/option_tile_switch.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { fieldTypeIcon } from '../../cells/cell_kinds.ts';
import { type FieldInfo, isVisible } from '../../core/fields/field_info.ts';
import { useDatabase } from '../../core/use_database.ts';
import { WhenOpen } from '../when_open.tsx';
import { setFieldVisibility } from './field_actions.ts';
import { pushEditPropertyPage, showMobileCreateFieldSheet } from './field_pages.ts';
import css from './fields.module.css';

interface PropertiesListProps {
  readonly viewId: string;
  /** Whether the list ends with a way to make one more. */
  readonly showNewPropertyButton?: boolean;
}

/** The fields of a view: which of them it shows, and in which order. */
export const openPropertiesList = (props: PropertiesListProps): Promise<void> =>
  openSheet(() => <OpenedList {...props} />, {
    title: t('grid.settings.properties'),
    withDragHandle: true,
    withHeader: true,
    withBackButton: true,
    draggable: true,
    startFraction: 0.98,
    minFraction: 0.98,
    maxFraction: 0.98,
  });

/**
 * Keeps the reading of the fields in a component of its own inside WhenOpen, apart from the lookup
 * of the database.
 */
function OpenedList(props: PropertiesListProps) {
  const database = useDatabase(props.viewId);
  return (
    <WhenOpen database={database}>
      <DatabasePropertyList {...props} />
    </WhenOpen>
  );
}

function DatabasePropertyList({ viewId, showNewPropertyButton = false }: PropertiesListProps) {
  const database = useDatabase(viewId);
  // The split goes by position and not by isPrimary, so it relies on the primary field being first
  // in the state. Without fields, primary is undefined and others is empty.
  const [primary, ...others] = useStore(database, ({ fields }) => fields);
  // Stays the same function between renders for as long as the view does.
  const draw = useCallback(
    (field: FieldInfo) => <DatabasePropertyRow viewId={viewId} info={field} />,
    [viewId],
  );
  // The indexes of a move count within others, without the primary field. With Name, Price and
  // Kind, a move from 0 to 1 puts Price in the place of Kind; looked up in all the fields, it
  // would wrongly take Name.
  return (
    <>
      {primary && <DatabasePropertyRow viewId={viewId} info={primary} />}
      <ReorderList
        items={others}
        idOf={idOf}
        nameOf={({ field }) => field.name}
        grows
        onMoved={(from, to) => void database.moveField(idOf(others[from]!), idOf(others[to]!))}
      >
        {draw}
      </ReorderList>
      {showNewPropertyButton && (
        <div className={css.newProperty}>
          <NuvexOptionTile.Text
            title={t('grid.field.newProperty')}
            leading={<SvgIcon icon="16x/add" size={20} />}
            onTap={() => void showMobileCreateFieldSheet(viewId)}
          />
        </div>
      )}
    </>
  );
}

/**
 * Gives the list its keys and also turns the indexes of a move into ids, so both speak of the same
 * field.
 */
const idOf = ({ field }: FieldInfo) => field.id;

/** The first field names the rows: it is always shown, and stays where it is. */
function DatabasePropertyRow({ viewId, info }: { viewId: string; info: FieldInfo }) {
  const { id: fieldId, name, fieldType, isPrimary } = info.field;
  // Names the field both for the page that edits it and for the switch that shows or hides it.
  const place = { viewId, fieldId };
  // The primary field gets neither a tap nor a switch, so from here it can't be edited or hidden.
  return (
    <NuvexOptionTile.Text
      title={name}
      leading={<SvgIcon icon={fieldTypeIcon(fieldType)} size={20} />}
      showTopBorder={false}
      onTap={isPrimary ? undefined : () => pushEditPropertyPage(place)}
      trailing={
        !isPrimary && (
          <OptionTileSwitch
            label={name}
            value={isVisible(info)}
            onChanged={(isShown) => void setFieldVisibility(place, isShown)}
          />
        )
      }
    />
  );
}
