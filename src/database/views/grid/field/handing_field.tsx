import type { KeyboardEvent } from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { KeyField } from './key_field.tsx';

interface HandingFieldProps {
  readonly label: string;
  readonly words?: string;
  readonly isReadOnly?: boolean;
  readonly onTyped: (text: string) => void;
  /** For a field outside the table, which handles the keys of its cells. */
  readonly onEnter?: () => void;
}

/** Passes on what is typed: a letter at once, a composed word when it is complete. */
export const HandingField = ({ label, words, isReadOnly, onTyped, onEnter }: HandingFieldProps) => (
  <KeyField
    aria-label={label}
    words={words}
    readOnly={isReadOnly}
    onTyped={(text, isComposing) => {
      if (!isComposing && text) onTyped(text);
      return isComposing;
    }}
    onKeyDown={(event) => {
      passOnTab(event);
      if (!onEnter || event.key !== 'Enter' || belongsToWord(event.nativeEvent)) return;
      event.preventDefault();
      onEnter();
    }}
  />
);

/** When the key has completed a word, `onTyped` may have moved the focus, and Tab belongs to the field that has it now. */
function passOnTab(event: KeyboardEvent): void {
  const { activeElement } = document;
  if (event.key !== 'Tab' || activeElement === event.target) return;
  event.preventDefault();
  activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab', cancelable: true }));
}
