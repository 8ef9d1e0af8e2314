/*
 * Draws one option as its name on a tinted background. If a handler for removal is passed, the tag
 * also gets a close button and the class that goes with it; without one it is display only. The
 * button's label includes the option's name, which tells the buttons of several tags apart.
 */
import { classes } from '~/ui_kit/elements/classes.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { selectOptionTintColor } from '~/ui_kit/pickers/select_option_color_grid.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import css from './select_option.module.css';

interface SelectOptionTagProps {
  readonly option: SelectOptionPB;
  /** With it a button stands behind the name. */
  readonly onRemove?: () => void;
}

/** An option's name on its colour. */
export const SelectOptionTag = ({ option, onRemove }: SelectOptionTagProps) => (
  <span
    data-surface
    className={classes(css.tag, onRemove && css.removable)}
    style={{ background: selectOptionTintColor(option.color) }}
  >
    {option.name}
    {onRemove && (
      <TapArea
        className={css.remove}
        label={t('grid.selectOption.remove', { name: option.name })}
        onTap={onRemove}
      >
        <SvgIcon icon="16x/close" size={12} />
      </TapArea>
    )}
  </span>
);
