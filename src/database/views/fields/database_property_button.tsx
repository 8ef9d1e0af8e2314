/*
 * Draws the button that opens the list of a view's properties, and nothing at all as long as the
 * view's database is loading.
 */
import { useStore } from '~/base/react.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { useDatabase } from '../../core/use_database.ts';
import css from './fields.module.css';
import { openPropertiesList } from './properties_list.tsx';

/** Opens the list in which people choose what a view shows. It comes with the view. */
export function DatabasePropertyButton({ viewId }: { viewId: string }) {
  const isLoading = useStore(useDatabase(viewId), ({ loadingState }) => loadingState.type === 'loading');
  // Only the state 'loading' keeps the button away; with every other loadingState it is drawn.
  if (isLoading) return null;
  return (
    <TapArea
      className={css.propertyButton}
      label={t('grid.settings.properties')}
      aria-haspopup="dialog"
      onTap={() => void openPropertiesList({ viewId })}
    >
      <SvgIcon icon="16x/m_field_hide" size={20} />
    </TapArea>
  );
}
