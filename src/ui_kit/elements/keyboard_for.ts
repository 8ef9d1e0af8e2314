import type { HTMLAttributes } from 'react';

/** What a text field asks of a phone's keyboard: one for addresses neither corrects them nor begins them with a capital. */
export const keyboardFor = (inputMode: HTMLAttributes<HTMLElement>['inputMode']) =>
  inputMode === 'url' ? { inputMode, autoCapitalize: 'none', autoCorrect: 'off' } : { inputMode };
