import type { ReactNode } from 'react';
import { classes } from '../elements/classes.ts';
import { SeparatedColumn } from '../elements/spaces.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import { TapArea } from '../elements/tap_area.tsx';
import { type IconName, SvgIcon } from '../icons/svg_icon.tsx';
import css from './action_sheet.module.css';

/** What a sheet offers to do: one `BottomSheetActionButton` a line. */
export const ActionList = ({ children }: { children: ReactNode }) => (
  <div className={css.list}>
    <SeparatedColumn crossAxisAlignment="stretch" separatorBuilder={() => <div className={css.separator} />}>
      {children}
    </SeparatedColumn>
  </div>
);

interface ActionProps {
  icon: IconName;
  label: string;
  onTap: () => void;
}

interface BottomSheetActionButtonProps extends Omit<ActionProps, 'onTap'> {
  /** Undefined while there is nothing to do. The button keeps its place, and the focus. */
  onTap: (() => void) | undefined;
  /** Any CSS colour; by default that of quiet icons. */
  iconColor?: string | undefined;
  /** Any CSS colour; by default that of the icon. */
  iconOutline?: string | undefined;
  /** For what destroys something: set apart by colour alone. */
  isDangerous?: boolean;
  /** Stands at the row's end, such as what is chosen at present. */
  children?: ReactNode;
}

export function BottomSheetActionButton({
  icon,
  label,
  onTap,
  iconColor,
  iconOutline,
  isDangerous = false,
  children,
}: BottomSheetActionButtonProps) {
  return (
    <TapArea
      className={classes(css.action, isDangerous && css.dangerous)}
      pressReach={10}
      aria-disabled={!onTap || undefined}
      onTap={onTap}
    >
      <SvgIcon icon={icon} size={20} color={iconColor} style={{ stroke: iconOutline }} />
      <StyledText fontSize={15} lineHeight={20} maxLines={2}>
        {label}
      </StyledText>
      {children && <span className={css.atEnd}>{children}</span>}
    </TapArea>
  );
}

/** Two or more `IconLabelActionButton`s that share the width. */
export const ActionRow = ({ children }: { children: ReactNode }) => (
  <div className={css.halves}>{children}</div>
);

export function IconLabelActionButton({ icon, label, onTap }: ActionProps) {
  return (
    <TapArea className={css.half} onTap={onTap}>
      <SvgIcon icon={icon} size={22} />
      <StyledText fontWeight={500} overflow="ellipsis">
        {label}
      </StyledText>
    </TapArea>
  );
}
