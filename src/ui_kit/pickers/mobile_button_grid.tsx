/*
 * Draws a grid of coloured icon tiles with their names below, and hands the value of a tapped one
 * to `onTap`. It keeps no choice of its own, so what a tap leads to is up to the caller.
 */
import { StyledText } from '../elements/styled_text.tsx';
import { TapArea } from '../elements/tap_area.tsx';
import { type IconName, SvgIcon } from '../icons/svg_icon.tsx';
import css from './pickers.module.css';

interface MobileButtonGridItem<Value> {
  /**
   * Handed back as it is; the grid never looks into it.
   */
  value: Value;
  icon: IconName;
  /**
   * Also the React key, so two items in one grid must not share it.
   */
  label: string;
  /** Any CSS colour. */
  backgroundColor: string;
}

interface MobileButtonGridProps<Value> {
  items: readonly MobileButtonGridItem<Value>[];
  onTap: (value: Value) => void;
}

/** Large tiles to choose from, three in a row where their names have room. */
export function MobileButtonGrid<Value>({ items, onTap }: MobileButtonGridProps<Value>) {
  return (
    <div className={css.grid}>
      {items.map(({ value, icon, label, backgroundColor }) => (
        <TapArea key={label} className={css.cell} onTap={() => onTap(value)}>
          <span className={css.tile} style={{ background: backgroundColor }}>
            <SvgIcon icon={icon} size="100%" />
          </span>
          <StyledText textAlign="center" maxLines={3} overflow="ellipsis">
            {label}
          </StyledText>
        </TapArea>
      ))}
    </div>
  );
}
