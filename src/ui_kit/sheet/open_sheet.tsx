import type { ReactNode } from 'react';
import { dismissShownMessage } from '../message_bar/messages.ts';
import { currentStack } from '../stack/current_stack.ts';
import { BottomSheet, type SheetOptions } from './bottom_sheet.tsx';

export type { SheetOptions } from './bottom_sheet.tsx';

/** For what needs nearly the whole screen. */
export const tallSheet = {
  withDragHandle: true,
  draggable: true,
  startFraction: 0.98,
  minFraction: 0.98,
  maxFraction: 0.98,
} satisfies SheetOptions;

/**
 * Opens a sheet from the bottom of the screen. Resolves with the value that `close` is given;
 * undefined when the person dismissed the sheet, by whatever road.
 */
export function openSheet<T = void>(
  draw: (close: (value?: T) => void) => ReactNode,
  options: SheetOptions = {},
): Promise<T | undefined> {
  const close = (value?: T) => void layer.close(value);
  const dismiss = () => close();
  dismissShownMessage();
  const layer = currentStack().open({
    isPage: false,
    motion: 'rise',
    onEscape: () => void layer.giveUp(),
    draw: () => (
      <BottomSheet {...options} onDismiss={dismiss}>
        {draw(close)}
      </BottomSheet>
    ),
  });
  return layer.result as Promise<T | undefined>;
}
