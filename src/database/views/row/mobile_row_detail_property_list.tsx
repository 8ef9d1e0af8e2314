/*
 * Lists a row's properties, with a button that shows or folds the hidden ones and another that
 * leads to a new property. Whether hidden ones show is decided by the parent, which is told of
 * each tap. The list itself only remembers whether they have been shown before, and by that a
 * folded property is either left out or kept in its place.
 */
import { useRef } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileRowDetailProperty } from '../../cells/mobile_row_detail_property.tsx';
import type { DatabaseController } from '../../core/database_controller.ts';
import { isVisible } from '../../core/fields/field_info.ts';
import type { RowInfo } from '../../core/rows/row_info.ts';
import { showMobileCreateFieldSheet } from '../fields/field_pages.ts';
import { followUnfolding } from './follow_unfolding.ts';
import css from './mobile_row_detail_property_list.module.css';
import { useProperties } from './use_properties.ts';

export interface PropertyListProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
  /** People who look at hidden properties want them in the next row, too. */
  readonly showsHidden: boolean;
  readonly onToggleHidden: () => void;
}

export function MobileRowDetailPropertyList({
  database,
  row,
  showsHidden,
  onToggleHidden,
}: PropertyListProps) {
  const { properties, hidden } = useProperties(database);
  // Once shown, they stay: so they can be seen to go.
  const hasShownHidden = useRef(false);
  // Set while drawing, so the very drawing that first shows the hidden properties counts already.
  // It doesn't go back to false as long as the list is mounted.
  hasShownHidden.current ||= showsHidden;
  const list = useRef<HTMLDivElement>(null);
  const toggle = () => {
    // Watching begins before the parent is told, so that the growing of the list isn't missed. The
    // hidden places may not be drawn yet; they are looked up anew at each change of size. Folding
    // needs no scrolling.
    if (!showsHidden) followUnfolding(list.current!, hidden);
    onToggleHidden();
  };
  return (
    <div ref={list} className={css.list}>
      <div>
        {properties.map((field) => {
          const isFolded = !isVisible(field) && !showsHidden;
          // A hidden property is left out at first. After one tap it is drawn unfolded, and after
          // a second it stays but is folded: `inert` then keeps focus and taps away from it, and
          // `data-folded` marks it for the styles.
          if (isFolded && !hasShownHidden.current) return null;
          return (
            <div
              key={field.field.id}
              data-id={field.field.id}
              className={css.place}
              inert={isFolded}
              data-folded={isFolded || undefined}
            >
              <div className={css.property}>
                <MobileRowDetailProperty database={database} row={row} field={field} />
              </div>
            </div>
          );
        })}
      </div>
      {hidden.length > 0 && <HiddenFieldsToggle count={hidden.length} isOn={showsHidden} onTap={toggle} />}
      <MobileRowDetailNewPropertyButton viewId={database.viewId} />
    </div>
  );
}

interface HiddenFieldsToggleProps {
  readonly count: number;
  readonly isOn: boolean;
  readonly onTap: () => void;
}

const HiddenFieldsToggle = ({ count, isOn, onTap }: HiddenFieldsToggleProps) => (
  <TapArea className={css.button} aria-expanded={isOn} onTap={onTap}>
    <SvgIcon icon={isOn ? '16x/arrow_up' : '16x/arrow_down'} size={20} color="var(--icon-2)" />
    <StyledText fontSize={15} fontWeight={500} color="var(--text-strong)" maxLines={2}>
      {t(isOn ? 'grid.rowPage.hideHiddenFields' : 'grid.rowPage.showHiddenFields', { count })}
    </StyledText>
  </TapArea>
);

const MobileRowDetailNewPropertyButton = ({ viewId }: { viewId: string }) => (
  <TapArea className={css.button} onTap={() => void showMobileCreateFieldSheet(viewId)}>
    <SvgIcon icon="24x/add" size={20} color="var(--icon-2)" />
    <StyledText fontSize={15} fontWeight={500} color="var(--text-2)" maxLines={2}>
      {t('grid.field.newProperty')}
    </StyledText>
  </TapArea>
);
