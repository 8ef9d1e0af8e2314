import { type KeyboardEvent, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { KeyField } from './key_field.tsx';

interface HandingFieldProps {
  readonly label: string;
  readonly words?: string;
  readonly isReadOnly?: boolean;
  readonly onTyped: (text: string) => void;
  /** Gets a word that was still being composed when the field went, as after a click into another cell. */
  readonly onLeft?: (word: string) => void;
  /** For a field outside the table, which handles the keys of its cells. */
  readonly onEnter?: () => void;
}

/** Passes on what is typed: a letter at once, a composed word when it is complete. */
export function HandingField({ label, words, isReadOnly, onTyped, onLeft, onEnter }: HandingFieldProps) {
  const composed = useRef('');
  const leave = useEffectEvent(() => composed.current && onLeft?.(composed.current));
  useLayoutEffect(() => () => void leave(), []);
  return (
    <KeyField
      aria-label={label}
      words={words}
      readOnly={isReadOnly}
      onTyped={(text, isComposing) => {
        composed.current = isComposing ? text : '';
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
}

/** When the key has completed a word, `onTyped` may have moved the focus, and Tab belongs to the field that has it now. */
function passOnTab(event: KeyboardEvent): void {
  const { activeElement } = document;
  if (event.key !== 'Tab' || activeElement === event.target) return;
  event.preventDefault();
  activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab', cancelable: true }));
}
