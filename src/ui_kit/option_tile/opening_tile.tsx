import { StyledText } from '../elements/styled_text.tsx';
import { type IconName, SvgIcon } from '../icons/svg_icon.tsx';
import { NuvexOptionTile } from './nuvex_option_tile.tsx';
import css from './option_tile.module.css';
import type { TileFrame } from './option_tile_box.tsx';

interface OpeningTileProps extends Pick<TileFrame, 'leading' | 'showTopBorder'> {
  readonly title: string;
  /** What is chosen at present. Left out where it opens several choices. */
  readonly value?: string;
  readonly valueIcon?: IconName;
  readonly onTap: () => void;
}

/** A row that shows what is chosen, and opens the choice. */
export const OpeningTile = ({ value, valueIcon, ...tile }: OpeningTileProps) => (
  <NuvexOptionTile.Text
    {...tile}
    trailing={
      <span className={css.value}>
        {valueIcon && <SvgIcon icon={valueIcon} size={22} />}
        {value !== undefined && (
          <StyledText fontSize={16} lineHeight={22} overflow="ellipsis">
            {value}
          </StyledText>
        )}
        <SvgIcon icon="16x/arrow_right" size={18} />
      </span>
    }
  />
);
