/*
 * Draws an input whose text belongs to its owner: each keystroke goes out through `onChanged` and
 * shows only once it comes back as `text`. Enter hands over that same `text`, except while a word
 * is being composed.
 */
import { type CSSProperties, type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { TextCounter } from './text_counter.tsx';
import css from './text_field.module.css';

interface PlainTextFieldProps {
  text: string;
  onChanged: (text: string) => void;
  onSubmitted?: (text: string) => void;
  hintText?: string;
  label?: string;
  textAlign?: 'start' | 'center' | 'end';
  maxLength?: number;
  /**
   * Has no effect without `maxLength`, as there is nothing to count towards.
   */
  showCounter?: boolean;
  autoFocus?: boolean;
  style?: CSSProperties;
  ref?: Ref<HTMLInputElement>;
}

/** A field without frame inside an editor's block. The tab key passes it by, and escape stays in it. */
export function PlainTextField({
  text,
  onChanged,
  onSubmitted,
  hintText,
  label = hintText,
  textAlign,
  maxLength,
  showCounter = false,
  autoFocus = false,
  style,
  ref,
}: PlainTextFieldProps) {
  const input = useRef<HTMLInputElement>(null);
  // The component needs a ref of its own for the focus, so the owner's ref is pointed at the same
  // input.
  useImperativeHandle(ref, () => input.current!);
  useEffect(() => {
    if (autoFocus) input.current!.focus({ preventScroll: true });
  }, [autoFocus]);
  return (
    <span className={css.plain}>
      <input
        ref={input}
        className={css.input}
        style={{ textAlign, padding: '4px 0 6px', ...style }}
        value={text}
        placeholder={hintText}
        aria-label={label}
        maxLength={maxLength}
        tabIndex={-1}
        onChange={(event) => onChanged(event.target.value)}
        onKeyDown={(event) => {
          // Keeps escape from handlers further out, which might close or deselect what surrounds
          // the field.
          if (event.key === 'Escape') event.stopPropagation();
          if (event.key === 'Enter' && !belongsToWord(event.nativeEvent)) onSubmitted?.(text);
        }}
      />
      {showCounter && maxLength !== undefined && <TextCounter text={text} maxLength={maxLength} />}
    </span>
  );
}
