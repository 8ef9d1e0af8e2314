import type { HTMLAttributes, ReactNode, Ref } from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { StyledText } from '../elements/styled_text.tsx';
import { TapArea } from '../elements/tap_area.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import css from './option_tile.module.css';
import { OptionTileBox, type TileFrame } from './option_tile_box.tsx';
import { OptionTileSwitch } from './option_tile_switch.tsx';

interface TitleProps {
  title: string;
  textColor?: string;
  fontFamily?: string;
}

const Title = ({ title, textColor = 'var(--text-strong)', fontFamily }: TitleProps) => (
  <StyledText fontSize={16} lineHeight={22} color={textColor} fontFamily={fontFamily} maxLines={2}>
    {title}
  </StyledText>
);

interface TextTileProps extends TitleProps, Omit<TileFrame, 'showBottomBorder'> {
  /** Says more about it, below its title. */
  description?: string | undefined;
  /** Without it the tile only tells. */
  onTap?: () => void;
  /** The one of its list that is shown at present. */
  isCurrent?: boolean;
}

/** A row that opens something, or only says it. */
function TextOptionTile({ description, onTap, isCurrent = false, ...tile }: TextTileProps) {
  const { title, textColor, fontFamily, ...frame } = tile;
  const text = (
    <>
      <Title title={title} textColor={textColor} fontFamily={fontFamily} />
      {description && (
        <StyledText fontSize={13} maxLines={2} color="var(--text-2)">
          {description}
        </StyledText>
      )}
    </>
  );
  return (
    <OptionTileBox {...frame}>
      {onTap ? (
        <TapArea className={css.title} pressReach={16} aria-current={isCurrent || undefined} onTap={onTap}>
          {text}
        </TapArea>
      ) : (
        <div className={css.title}>{text}</div>
      )}
    </OptionTileBox>
  );
}

interface CheckboxTileProps extends TitleProps, Omit<TileFrame, 'trailing'> {
  isSelected: boolean;
  onTap: () => void;
  /** Stands in the title's place; the title is then only said by a screen reader. */
  content?: ReactNode;
}

/** One of several choices, in a `ChoiceGroup`: the chosen one is ticked. */
function CheckboxOptionTile({
  title,
  textColor,
  fontFamily,
  isSelected,
  onTap,
  content,
  ...frame
}: CheckboxTileProps) {
  return (
    <OptionTileBox
      {...frame}
      trailing={isSelected && <SvgIcon icon="16x/m_blue_check" size={24} keepColors />}
    >
      <TapArea
        className={css.title}
        pressReach={16}
        role="radio"
        aria-checked={isSelected}
        label={content ? title : undefined}
        onTap={onTap}
      >
        {content ?? <Title title={title} textColor={textColor} fontFamily={fontFamily} />}
      </TapArea>
    </OptionTileBox>
  );
}

interface ToggleTileProps extends TitleProps, Pick<TileFrame, 'showTopBorder' | 'leading'> {
  value: boolean;
  onChanged: (value: boolean) => void;
}

/** Something that is on or off. */
function ToggleOptionTile({ title, value, onChanged, ...frame }: ToggleTileProps) {
  return (
    <OptionTileBox {...frame} trailing={<OptionTileSwitch value={value} />}>
      <TapArea
        className={css.title}
        pressReach={16}
        role="switch"
        aria-checked={value}
        onTap={() => onChanged(!value)}
      >
        <Title title={title} />
      </TapArea>
    </OptionTileBox>
  );
}

interface TextFieldTileProps extends TileFrame {
  /** What a screen reader calls the field. */
  label: string;
  text: string;
  onTextChanged: (text: string) => void;
  /** Enter, or "done" on a phone's keyboard. */
  onSubmitted?: () => void;
  hint?: string;
  maxLength?: number;
  inputMode?: HTMLAttributes<HTMLElement>['inputMode'];
  ref?: Ref<HTMLInputElement>;
}

/** A row to type into. A stored text is edited by a `DraftTextField` in an `OptionTileBox`. */
function TextFieldOptionTile({
  label,
  text,
  onTextChanged,
  onSubmitted,
  hint,
  maxLength,
  inputMode,
  ref,
  ...frame
}: TextFieldTileProps) {
  return (
    <OptionTileBox {...frame} isField>
      <input
        ref={ref}
        className={css.field}
        aria-label={label}
        value={text}
        placeholder={hint}
        maxLength={maxLength}
        enterKeyHint="done"
        inputMode={inputMode}
        onChange={({ target }) => onTextChanged(target.value)}
        onKeyDown={({ key, nativeEvent }) => {
          // The Enter that ends a composed word belongs to the word.
          if (key === 'Enter' && !belongsToWord(nativeEvent)) onSubmitted?.();
        }}
      />
    </OptionTileBox>
  );
}

/** One row of a phone's list, in its four kinds: `<NuvexOptionTile.Checkbox title isSelected onTap />`. */
export const NuvexOptionTile = {
  Text: TextOptionTile,
  Checkbox: CheckboxOptionTile,
  Toggle: ToggleOptionTile,
  TextField: TextFieldOptionTile,
};
