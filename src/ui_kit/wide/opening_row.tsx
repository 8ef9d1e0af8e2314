/*
 * Joins a menu row to a popover that only this row's tap opens. The row's `aria-expanded` follows
 * local state, which is set on opening and taken back when the popover reports that it closed.
 */
import { type ReactNode, useState } from 'react';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { Popover } from '../popover/popover.tsx';
import { PopoverController } from '../popover/popover_controller.ts';
import { MenuRow, type MenuRowProps } from './menu_row.tsx';

interface OpeningRowProps extends Pick<MenuRowProps, 'icon' | 'title' | 'name' | 'content' | 'trailing'> {
  /** What is chosen there. */
  readonly label: string;
  readonly width: number;
  readonly maxHeight: number;
  /** What the popover holds. */
  readonly children: ReactNode;
}

/** A row of a menu that opens a further popover beside it. Escape closes only that one. */
export function OpeningRow({
  label,
  width,
  maxHeight,
  trailing = <SvgIcon icon="16x/arrow_right" color="var(--icon-2)" />,
  children,
  ...row
}: OpeningRowProps) {
  // Built once by the initializer and kept for the life of the row, so every render hands the
  // popover the same controller.
  const [controller] = useState(() => new PopoverController());
  const [isOpen, setOpen] = useState(false);
  // The popover's own trigger is off, so `show` is what opens it; the state beside it only tells
  // the row.
  const open = () => {
    setOpen(true);
    controller.show();
  };
  return (
    <Popover
      controller={controller}
      trigger="none"
      direction="rightWithTopAligned"
      offset={{ x: 16, y: 0 }}
      surface={{ inlineSize: width, maxBlockSize: maxHeight }}
      label={label}
      asBarrier
      onClose={() => setOpen(false)}
      popupBuilder={() => children}
    >
      <MenuRow {...row} trailing={trailing} aria-expanded={isOpen} onTap={open} />
    </Popover>
  );
}
