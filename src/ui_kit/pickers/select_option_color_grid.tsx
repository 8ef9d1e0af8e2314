/*
 * Draws the stored colours of a select option as a group of radio chips and turns such a colour
 * into a tint of the theme. One table serves both: its order is the order of the chips, and the
 * place of an entry in it decides which CSS variable the colour gets. The grid keeps no state of
 * its own; the caller hands in the chosen colour and hears of a tap through the callback.
 */
import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { TapArea } from '../elements/tap_area.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { ChoiceGroup } from '../option_tile/choice_group.tsx';
import { t } from '../translations/index.ts';
import css from './pickers.module.css';

/** The colours that the core stores for an option, with their names, in the order of the tints. */
export const selectOptionColors = [
  [SelectOptionColorPB.Purple, 'grid.selectOption.purpleColor'],
  [SelectOptionColorPB.Pink, 'grid.selectOption.pinkColor'],
  [SelectOptionColorPB.LightPink, 'grid.selectOption.lightPinkColor'],
  [SelectOptionColorPB.Orange, 'grid.selectOption.orangeColor'],
  [SelectOptionColorPB.Yellow, 'grid.selectOption.yellowColor'],
  [SelectOptionColorPB.Lime, 'grid.selectOption.limeColor'],
  [SelectOptionColorPB.Green, 'grid.selectOption.greenColor'],
  [SelectOptionColorPB.Aqua, 'grid.selectOption.aquaColor'],
  [SelectOptionColorPB.Blue, 'grid.selectOption.blueColor'],
] as const;

/** A select option's colour as a CSS colour of the current theme. An unknown one shows as the first. */
export function selectOptionTintColor(color: SelectOptionColorPB): string {
  const index = selectOptionColors.findIndex(([each]) => each === color);
  // Tints count from 1 and the index from 0: Pink at index 1 gives var(--tint2). A colour outside
  // the table has index -1, which is raised to 0 and gives var(--tint1).
  return `var(--tint${Math.max(index, 0) + 1})`;
}

interface SelectOptionColorGridProps {
  /**
   * While this is undefined no chip is checked.
   */
  selectedColor: SelectOptionColorPB | undefined;
  onSelected: (color: SelectOptionColorPB) => void;
}

export function SelectOptionColorGrid({ selectedColor, onSelected }: SelectOptionColorGridProps) {
  return (
    <ChoiceGroup className={css.colors} label={t('grid.selectOption.colorPanelTitle')}>
      {selectOptionColors.map(([color, name]) => (
        <TapArea
          key={color}
          className={css.chip}
          role="radio"
          data-sample
          aria-checked={color === selectedColor}
          label={t(name)}
          style={{ background: selectOptionTintColor(color) }}
          onTap={() => onSelected(color)}
        >
          {color === selectedColor && <SvgIcon icon="16x/m_blue_check" size={28} keepColors />}
        </TapArea>
      ))}
    </ChoiceGroup>
  );
}
