import { selectOptionTintColor } from '~/ui_kit/pickers/select_option_color_grid.tsx';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import css from './select_option.module.css';

/** An option's name on its colour. */
export const SelectOptionTag = ({ option }: { option: SelectOptionPB }) => (
  <span className={css.tag} style={{ background: selectOptionTintColor(option.color) }}>
    {option.name}
  </span>
);
