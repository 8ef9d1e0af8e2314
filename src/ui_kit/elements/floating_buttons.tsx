import type { ReactNode } from 'react';
import { type IconName, SvgIcon } from '../icons/svg_icon.tsx';
import css from './floating_buttons.module.css';
import { TapArea } from './tap_area.tsx';

/** Stand above a page's lower end, whatever scrolls beneath. Their place is the next element with a position. */
export const FloatingButtons = ({ children }: { children: ReactNode }) => (
  <div className={css.buttons}>{children}</div>
);

interface FloatingButtonProps {
  readonly icon: IconName;
  readonly label: string;
  readonly onTap: () => void;
}

/** Makes what the page is about. */
export const FloatingAddButton = ({ label, onTap }: Omit<FloatingButtonProps, 'icon'>) => (
  <TapArea className={css.add} label={label} takesDoubleTapAsOne onTap={onTap}>
    <SvgIcon icon="16x/add" size={24} />
  </TapArea>
);

export const FloatingButton = ({ icon, label, onTap }: FloatingButtonProps) => (
  <TapArea className={css.other} label={label} onTap={onTap}>
    <SvgIcon icon={icon} size={24} />
  </TapArea>
);
