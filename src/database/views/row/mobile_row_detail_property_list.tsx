import { useRef } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileRowDetailProperty } from '../../cells/mobile_row_detail_property.tsx';
import type { DatabaseController } from '../../core/database_controller.ts';
import { isVisible } from '../../core/fields/field_info.ts';
import type { RowInfo } from '../../core/rows/row_info.ts';
import { useDatabaseState } from '../../core/use_database.ts';
import { showMobileCreateFieldSheet } from '../fields/field_pages.ts';
import css from './mobile_row_detail_property_list.module.css';

interface PropertyListProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
  readonly showsHidden: boolean;
  readonly onToggleHidden: () => void;
}

/** All of a row but its name, in the order of the view's fields. */
export function MobileRowDetailPropertyList({
  database,
  row,
  showsHidden,
  onToggleHidden,
}: PropertyListProps) {
  const fields = useDatabaseState(database, (state) => state.fields);
  // Once shown, they stay: so they can be seen to go.
  const hasShownHidden = useRef(false);
  hasShownHidden.current ||= showsHidden;
  const properties = fields.filter(({ field }) => !field.isPrimary);
  const hidden = properties.filter((field) => !isVisible(field)).length;
  return (
    <div className={css.list}>
      <div>
        {properties.map((field) => {
          const isFolded = !isVisible(field) && !showsHidden;
          if (isFolded && !hasShownHidden.current) return null;
          return (
            <div
              key={field.field.id}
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
      {hidden > 0 && <HiddenFieldsToggle count={hidden} isOn={showsHidden} onTap={onToggleHidden} />}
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
    <StyledText fontSize={15} fontWeight={500} color="var(--text-strong)" overflow="ellipsis">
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
