/*
 * Joins a button drawn by the caller to a popover with a list of actions. The caller's
 * `buildChild` gets `show` and decides what opens the list; a tap on a row closes it and then runs
 * the action. The controller made here links the two, and the remaining props go on to `Popover`
 * untouched.
 */
import { type ReactNode, useState } from 'react';
import { RowButton } from '../elements/row_button.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import type { PopoverDirection } from '../popover/place_popover.ts';
import { Popover, type PopoverProps } from '../popover/popover.tsx';
import { PopoverController } from '../popover/popover_controller.ts';

interface PopoverAction {
  /**
   * Shown in the row and used as its React key, so names must differ within a list.
   */
  readonly name: string;
  readonly leftIcon?: ReactNode;
  readonly rightIcon?: ReactNode;
  /**
   * Runs after the list has been told to close, so it needn't do that itself.
   */
  readonly onSelected: () => void;
}

/**
 * These few are left to the caller; the trigger, the surface and the controller are set below and
 * can't be given.
 */
interface PopoverActionListProps extends Pick<PopoverProps, 'mutex' | 'onClose' | 'asBarrier' | 'offset'> {
  actions: readonly PopoverAction[];
  /** Draws what the list stands beside; it opens the list with `show`. */
  buildChild: (show: () => void) => ReactNode;
  direction?: PopoverDirection;
}

/** A short list of things to do, beside the button that opens it. Choosing one closes it. */
export function PopoverActionList({ actions, buildChild, ...popover }: PopoverActionListProps) {
  // Made once, by the initializer, and kept through later renders: a new one each time would lose
  // its tie to the list that is open.
  const [controller] = useState(() => new PopoverController());
  return (
    <Popover
      {...popover}
      controller={controller}
      trigger="none"
      surface={{ minInlineSize: 120, maxInlineSize: 460, maxBlockSize: 300, padding: 6 }}
      popupBuilder={() =>
        actions.map(({ name, leftIcon, rightIcon, onSelected }) => (
          <RowButton
            key={name}
            fillRow
            leftIcon={leftIcon}
            rightIcon={rightIcon}
            margin="10px 8px"
            onTap={() => {
              // Closing comes first, so that the list doesn't stay open if the action throws, and
              // isn't still to be closed when the action opens something else.
              controller.close();
              onSelected();
            }}
          >
            <StyledText overflow="ellipsis">{name}</StyledText>
          </RowButton>
        ))
      }
    >
      {buildChild(controller.show)}
    </Popover>
  );
}
