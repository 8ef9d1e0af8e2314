import type { NuvexTint } from '~/ui_kit/theme/nuvex_tint.ts';
import { SelectOptionColorPB, type SelectOptionPB } from '~proto/type_option_pb.ts';
import css from './select_option.module.css';

const tints: Record<SelectOptionColorPB, NuvexTint> = {
  [SelectOptionColorPB.Purple]: 'tint1',
  [SelectOptionColorPB.Pink]: 'tint2',
  [SelectOptionColorPB.LightPink]: 'tint3',
  [SelectOptionColorPB.Orange]: 'tint4',
  [SelectOptionColorPB.Yellow]: 'tint5',
  [SelectOptionColorPB.Lime]: 'tint6',
  [SelectOptionColorPB.Green]: 'tint7',
  [SelectOptionColorPB.Aqua]: 'tint8',
  [SelectOptionColorPB.Blue]: 'tint9',
};

/** An option's name on its colour. */
export const SelectOptionTag = ({ option }: { option: SelectOptionPB }) => (
  <span className={css.tag} style={{ background: `var(--${tints[option.color]})` }}>
    {option.name}
  </span>
);
