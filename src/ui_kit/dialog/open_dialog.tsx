import type { ReactNode } from 'react';
import { dismissShownMessage } from '../message_bar/messages.ts';
import { currentStack } from '../stack/current_stack.ts';
import { DialogFrame } from './dialog_frame.tsx';

interface DialogOptions {
  /** What a screen reader calls the dialog. */
  readonly label?: string;
}

/**
 * Shows a dialog in the middle of the screen. Resolves with the value that `close` is given; undefined
 * when the person dismissed it.
 */
export function openDialog<T = void>(
  draw: (close: (value?: T) => void) => ReactNode,
  options: DialogOptions = {},
): Promise<T | undefined> {
  const close = (value?: T) => void layer.close(value);
  const dismiss = () => close();
  dismissShownMessage();
  const layer = currentStack().open({
    isPage: false,
    motion: 'fade',
    onEscape: dismiss,
    draw: () => (
      <DialogFrame label={options.label} onDismiss={dismiss}>
        {draw(close)}
      </DialogFrame>
    ),
  });
  return layer.result as Promise<T | undefined>;
}
