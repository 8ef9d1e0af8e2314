import type { Ref } from 'react';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './new_row_button.module.css';

/** The foot of the table. Its label stays on the screen while the table is scrolled sideways. */
export const NewRowButton = ({ labelRef, onTap }: { labelRef: Ref<HTMLSpanElement>; onTap: () => void }) => (
  <div className={css.foot}>
    <TapArea className={css.button} onTap={onTap}>
      <span ref={labelRef} className={css.label}>
        <SvgIcon icon="16x/add" size={18} />
        {t('grid.row.newRow')}
      </span>
    </TapArea>
  </div>
);
