import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { TapArea } from '../elements/tap_area.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { t } from '../translations/index.ts';
import css from './pickers.module.css';

/** The tints in the order of the colours that the core stores for an option. */
const colors = [
  SelectOptionColorPB.Purple,
  SelectOptionColorPB.Pink,
  SelectOptionColorPB.LightPink,
  SelectOptionColorPB.Orange,
  SelectOptionColorPB.Yellow,
  SelectOptionColorPB.Lime,
  SelectOptionColorPB.Green,
  SelectOptionColorPB.Aqua,
  SelectOptionColorPB.Blue,
] as const;

/** The colour of a select option as a CSS colour of the current theme. */
export function selectOptionTintColor(color: SelectOptionColorPB): string {
  const index = colors.indexOf(color);
  if (index < 0) throw new RangeError(`No select option has the color ${color}`);
  return `var(--tint${index + 1})`;
}

interface SelectOptionColorGridProps {
  selectedColor: SelectOptionColorPB | undefined;
  onSelected: (color: SelectOptionColorPB) => void;
}

export function SelectOptionColorGrid({ selectedColor, onSelected }: SelectOptionColorGridProps) {
  return (
    <div className={css.colors} role="radiogroup">
      {colors.map((color, index) => (
        <TapArea
          key={color}
          className={css.chip}
          role="radio"
          aria-checked={color === selectedColor}
          label={t(`editor.lightLightTint${(index + 1) as 1}`)}
          style={{ background: selectOptionTintColor(color) }}
          onTap={() => onSelected(color)}
        >
          {color === selectedColor && <SvgIcon icon="16x/m_blue_check" size={28} keepColors />}
        </TapArea>
      ))}
    </div>
  );
}
