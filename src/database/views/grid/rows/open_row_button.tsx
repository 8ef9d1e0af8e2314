import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './grid_row.module.css';

/** At the end of a row's name, which a click writes in. No stop of the keys: the row's menu leads there, too. */
export const OpenRowButton = ({ onTap }: { onTap: () => void }) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: keeps what is for the button from the cell around it
  // biome-ignore lint/a11y/useKeyWithClickEvents: as above
  <span className={css.open} onClick={(event) => event.stopPropagation()}>
    <TapArea tabIndex={-1} className={css.openButton} onTap={onTap}>
      {t('grid.row.open')}
    </TapArea>
  </span>
);
