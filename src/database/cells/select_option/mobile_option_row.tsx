/*
 * Draws the two kinds of row in a phone's list of options: one for an option that exists, and one
 * that offers to create an option under a given name. Neither keeps any state; what is chosen and
 * what a tap does come in as props. An option's row has two tap areas side by side, so choosing it
 * and opening its details stay separate actions.
 */
import { leaveFocus } from '~/ui_kit/elements/leave_focus.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { selectOptionTintColor } from '~/ui_kit/pickers/select_option_color_grid.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import css from './mobile_select_option_editor.module.css';

interface MobileOptionRowProps {
  readonly option: SelectOptionPB;
  /** Whether choosing it ends the choice of another. */
  readonly isSingle: boolean;
  readonly isChosen: boolean;
  readonly onTap: () => void;
  readonly onMore: () => void;
}

/**
 * A single choice is announced as a radio button and marked with a dot, a multiple one as a
 * checkbox with a checkmark. React would write a false data attribute out as "false", so undefined
 * is passed to leave it off altogether.
 */
export const MobileOptionRow = ({ option, isSingle, isChosen, onTap, onMore }: MobileOptionRowProps) => (
  <div className={css.option}>
    <TapArea
      className={css.choice}
      role={isSingle ? 'radio' : 'checkbox'}
      aria-checked={isChosen}
      onTap={onTap}
    >
      <span className={css.mark} data-chosen={isChosen || undefined}>
        {isChosen &&
          (isSingle ? <span className={css.dot} /> : <SvgIcon icon="16x/checkmark_tiny" size={14} />)}
      </span>
      <span data-surface className={css.name} style={{ background: selectOptionTintColor(option.color) }}>
        {option.name}
      </span>
    </TapArea>
    <TapArea className={css.more} label={`${t('button.edit')}: ${option.name}`} onTap={onMore}>
      <SvgIcon icon="16x/m_field_more" size={20} />
    </TapArea>
  </div>
);

export const MobileCreateOptionRow = ({ name, onTap }: { name: string; onTap: () => void }) => (
  <TapArea className={css.create} onMouseDown={leaveFocus} onTap={onTap}>
    {t('grid.selectOption.create')}
    <span className={css.name}>{name}</span>
  </TapArea>
);
