import type { ReactNode } from 'react';
import { RowButton, type RowButtonProps } from '../elements/row_button.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import { type IconName, SvgIcon } from '../icons/svg_icon.tsx';
import css from './menu.module.css';

export interface MenuRowProps extends Pick<RowButtonProps, 'disable' | 'onTap' | 'aria-expanded'> {
  readonly icon?: IconName | undefined;
  readonly title: string;
  /** What a screen reader calls it, where the title alone doesn't tell it from others. */
  readonly name?: string | undefined;
  /** Stands in the title's place, which is then only said by a screen reader. */
  readonly content?: ReactNode;
  readonly isDangerous?: boolean | undefined;
  readonly leading?: ReactNode;
  readonly trailing?: ReactNode;
  /** For one of several choices in a `ChoiceGroup`: the chosen one is ticked. */
  readonly isChosen?: boolean;
}

/** A row of a menu in a popover. */
export function MenuRow({
  icon,
  title,
  name,
  content,
  isDangerous = false,
  isChosen,
  leading,
  trailing = isChosen && <SvgIcon icon="16x/check" color="var(--icon-2)" />,
  disable = false,
  ...button
}: MenuRowProps) {
  const color = disable ? 'var(--text-off)' : isDangerous ? 'var(--danger)' : undefined;
  return (
    <RowButton
      {...button}
      fillRow
      className={css.row}
      disable={disable}
      label={name ?? (content ? title : undefined)}
      role={isChosen === undefined ? undefined : 'radio'}
      isSelected={isChosen}
      iconPadding={8}
      leftIcon={leading ?? (icon && <SvgIcon icon={icon} size={16} color={color ?? 'var(--icon-2)'} />)}
      rightIcon={trailing}
    >
      {content ?? (
        <StyledText fontSize={13} lineHeight={20} overflow="ellipsis" color={color ?? 'var(--text-strong)'}>
          {title}
        </StyledText>
      )}
    </RowButton>
  );
}
