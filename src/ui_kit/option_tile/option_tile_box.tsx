import type { ReactNode } from 'react';
import css from './option_tile.module.css';

export interface TileFrame {
  showTopBorder?: boolean;
  showBottomBorder?: boolean;
  /** Any CSS colour. */
  backgroundColor?: string;
  leading?: ReactNode;
  trailing?: ReactNode;
}

/** The row that all option tiles stand in. One with a text field has an edge in forced colours. */
export function OptionTileBox({
  showTopBorder = true,
  showBottomBorder = true,
  backgroundColor,
  leading,
  trailing,
  isField = false,
  children,
}: TileFrame & { isField?: boolean; children: ReactNode }) {
  return (
    <div
      className={css.box}
      data-surface={isField || undefined}
      style={{ background: backgroundColor }}
      data-top={showTopBorder || undefined}
      data-bottom={showBottomBorder || undefined}
    >
      {leading && <span className={css.leading}>{leading}</span>}
      {children}
      {trailing && <span className={css.trailing}>{trailing}</span>}
    </div>
  );
}
