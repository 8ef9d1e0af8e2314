/*
 * Draws a list of colours to choose from, as rows with a dot, a name and a tick. It holds no
 * state: the caller says through `isSelected` what is chosen and hears of taps through `onTap`.
 */
import { SvgIcon } from '../icons/svg_icon.tsx';
import css from './color_option_list.module.css';
import { RowButton } from './row_button.tsx';
import { StyledText } from './styled_text.tsx';

interface ColorOption {
  /** Any CSS colour. */
  color: string;
  name: string;
}

interface ColorOptionListProps {
  /**
   * Colours must differ from each other, as they are the React keys; names may repeat.
   */
  options: readonly ColorOption[];
  /**
   * Asked twice for an option in a render, for the row and for its tick, so it should be cheap and
   * steady.
   */
  isSelected: (color: string) => boolean;
  onTap: (option: ColorOption, index: number) => void;
}

/** Colours with their names, the chosen one ticked. */
export function ColorOptionList({ options, isSelected, onTap }: ColorOptionListProps) {
  return (
    <ul className={css.list}>
      {options.map((option, index) => (
        <li key={option.color}>
          <RowButton
            fillRow
            isSelected={isSelected(option.color)}
            onTap={() => onTap(option, index)}
            leftIcon={<span data-sample className={css.dot} style={{ background: option.color }} />}
            rightIcon={
              isSelected(option.color) && <SvgIcon icon="grid/checkmark" color="var(--accent-text)" />
            }
            style={{ blockSize: 32 }}
          >
            <StyledText fontWeight={500}>{option.name}</StyledText>
          </RowButton>
        </li>
      ))}
    </ul>
  );
}
