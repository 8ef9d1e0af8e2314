/*
 * Lists a row's properties in an order that can be changed by dragging, with a button that folds
 * the hidden ones and another that creates a property. Whether hidden ones are shown is held by
 * the parent and only reported from here. Moves and new fields go to the database, and the list is
 * drawn anew from what `useProperties` then gives.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { ReorderList } from '~/ui_kit/drag/reorder_list.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { type FieldInfo, isVisible } from '../../../core/fields/field_info.ts';
import { createTextField } from '../../fields/create_text_field.ts';
import { openFieldEditor } from '../../fields/open_field_editor.ts';
import { followUnfolding } from '../follow_unfolding.ts';
import type { PropertyListProps } from '../mobile_row_detail_property_list.tsx';
import { useProperties } from '../use_properties.ts';
import { RowPropertyCell } from './row_property_cell.tsx';
import css from './wide_row.module.css';

/** The row's properties, which can be put in order by their handles. */
export function RowPropertyList({ database, row, showsHidden, onToggleHidden }: PropertyListProps) {
  const { properties, hidden } = useProperties(database);
  // The list reports positions within `shown`, not within all properties, so `onMoved` turns them
  // into ids. With A, a hidden B, and C, dragging C to the front reports 1 and 0, which become the
  // ids of C and A.
  const shown = showsHidden ? properties : properties.filter(isVisible);
  const list = useRef<HTMLDivElement>(null);
  // Only unfolding is followed, and that starts before the parent hears of it, while the hidden
  // properties are not drawn yet.
  const toggle = () => {
    if (!showsHidden) followUnfolding(list.current!, hidden);
    onToggleHidden();
  };
  // Keeps the same function until the database or the row changes, so that drawing the list again
  // doesn't by itself hand it a new one.
  const draw = useCallback(
    (field: FieldInfo) => <RowPropertyCell database={database} row={row} field={field} />,
    [database, row],
  );
  return (
    <div ref={list} className={css.list}>
      <ReorderList
        items={shown}
        idOf={idOf}
        nameOf={({ field }) => field.name}
        isNamedByContent
        hasHandles
        onMoved={(from, to) => void database.moveField(idOf(shown[from]!), idOf(shown[to]!))}
        itemClassName={css.item}
      >
        {draw}
      </ReorderList>
      {hidden.length > 0 && (
        <TapArea className={css.button} aria-expanded={showsHidden} onTap={toggle}>
          <SvgIcon icon={showsHidden ? '16x/arrow_up' : '16x/arrow_down'} size={16} />
          <StyledText color="inherit">
            {t(showsHidden ? 'grid.rowPage.hideHiddenFields' : 'grid.rowPage.showHiddenFields', {
              count: hidden.length,
            })}
          </StyledText>
        </TapArea>
      )}
      <CreatePropertyButton database={database} />
    </div>
  );
}

const idOf = ({ field }: FieldInfo) => field.id;

/** Makes a text at once; what else it shall be is chosen beside the button. */
function CreatePropertyButton({ database }: { database: DatabaseController }) {
  const button = useRef<HTMLButtonElement>(null);
  // Undefined until the first property has been made here; after that it holds the latest one.
  const [madeId, setMadeId] = useState<string>();
  const create = async () => setMadeId(await createTextField(database.viewId));
  // The view may hear of it later than the answer comes.
  const isThere = useStore(database, ({ fields }) => fields.some(({ field }) => field.id === madeId));
  // Opens the editor once both the id and the field have arrived, in whichever order. Later
  // changes to other fields leave `isThere` true, so they don't open it again.
  useEffect(() => {
    if (!isThere || madeId === undefined) return;
    void openFieldEditor({ database, fieldId: madeId, target: button.current!, isNew: true });
  }, [database, isThere, madeId]);
  return (
    <TapArea ref={button} className={css.button} takesDoubleTapAsOne onTap={() => void create()}>
      <SvgIcon icon="24x/add" size={16} />
      <StyledText color="inherit">{t('grid.field.newProperty')}</StyledText>
    </TapArea>
  );
}
