import type { KeyboardEventHandler, Ref } from 'react';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { useHasMouse } from '~/ui_kit/wide/is_wide.ts';
import { HandingField } from './field/handing_field.tsx';
import css from './new_row_button.module.css';

interface NewRowButtonProps {
  readonly ref: Ref<HTMLDivElement>;
  /** Gets what was typed here, which begins the row's name. */
  readonly onTap: (typed?: string) => void;
  readonly onPaste: (clipboard: DataTransfer) => void;
  readonly onKeyDown: KeyboardEventHandler;
}

/**
 * The foot of the table. Its label stays on the screen while the table is scrolled sideways. Keys that go through the
 * table come here behind its last cell, and find a field as in any cell.
 */
export const NewRowButton = ({ ref, onTap, onPaste, onKeyDown }: NewRowButtonProps) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: the keys pressed in the field come up to it
  <div
    ref={ref}
    className={css.foot}
    onKeyDown={onKeyDown}
    onPaste={(event) => {
      event.preventDefault();
      onPaste(event.clipboardData);
    }}
  >
    <TapArea className={css.button} takesDoubleTapAsOne onTap={() => onTap()}>
      <span className={css.label}>
        <SvgIcon icon="16x/add" size={18} />
        {t('grid.row.newRow')}
      </span>
    </TapArea>
    {useHasMouse() && <HandingField label={t('grid.row.newRow')} onTyped={onTap} onEnter={() => onTap()} />}
  </div>
);
