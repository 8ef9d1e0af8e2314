import {
  type CSSProperties,
  type HTMLAttributes,
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useId,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { classes } from './classes.ts';
import { keyboardFor } from './keyboard_for.ts';
import { TextCounter } from './text_counter.tsx';
import css from './text_field.module.css';

type Input = HTMLInputElement | HTMLTextAreaElement;

export interface StyledTextFieldProps {
  /** The field's name for a screen reader; the hint serves when there is none. */
  label?: string;
  hintText?: string;
  /** The text as the caller's own state holds it. Without it the field keeps its own; stored texts want a DraftTextField. */
  text?: string;
  /** What the field's own text starts with. */
  initialText?: string;
  onChanged?: (text: string) => void;
  /** Enter, or "done" on a phone's keyboard. */
  onSubmitted?: (text: string) => void;
  /** The field was left without submitting. */
  onCanceled?: () => void;
  autoFocus?: boolean;
  maxLength?: number;
  showCounter?: boolean;
  /** Leaving the field with a text in it submits it. */
  submitOnLeave?: boolean;
  /** Empties the field once it has submitted. */
  autoClearWhenDone?: boolean;
  maxLines?: number;
  prefixIcon?: ReactNode;
  suffixIcon?: ReactNode;
  errorText?: string;
  /** What the keyboard's enter key says. */
  textInputAction?: HTMLAttributes<HTMLElement>['enterKeyHint'];
  inputMode?: HTMLAttributes<HTMLElement>['inputMode'];
  height?: number | string;
  className?: string;
  style?: CSSProperties;
  ref?: Ref<Input>;
}

/** The outlined text field of search boxes, names, addresses and cells. */
export function StyledTextField({
  label,
  hintText = '',
  text,
  initialText = '',
  onChanged,
  onSubmitted,
  onCanceled,
  autoFocus = false,
  maxLength,
  showCounter = true,
  submitOnLeave = false,
  autoClearWhenDone = false,
  maxLines = 1,
  prefixIcon,
  suffixIcon,
  errorText,
  textInputAction,
  inputMode,
  height,
  className,
  style,
  ref,
}: StyledTextFieldProps) {
  const input = useRef<Input>(null);
  const id = useId();
  /** Leaving the field doesn't submit once more what enter has just submitted. */
  const submitted = useRef<string>(undefined);
  const [ownText, setOwnText] = useState(initialText);
  const shown = text ?? ownText;
  useImperativeHandle(ref, () => input.current!);

  useEffect(() => {
    if (!autoFocus) return;
    const field = input.current!;
    // Scrolling is left alone: a page or sheet that holds the field may still be on its way in.
    field.focus({ preventScroll: true });
    field.setSelectionRange(field.value.length, field.value.length);
  }, [autoFocus]);

  useEffect(() => {
    // What is said about it comes below the field, and may lie beneath the keyboard.
    if (errorText && document.activeElement === input.current)
      input.current!.scrollIntoView({ block: 'nearest' });
  }, [errorText]);

  const change = (next: string) => {
    submitted.current = undefined;
    setOwnText(next);
    onChanged?.(next);
  };
  const submit = () => {
    submitted.current = shown;
    onSubmitted?.(shown);
    if (autoClearWhenDone) change('');
  };
  const leave = () => {
    if (!submitOnLeave || shown === '') onCanceled?.();
    else if (shown !== submitted.current) submit();
  };
  const handleKey = (event: KeyboardEvent) => {
    // The enter that ends a composed word belongs to the word.
    if (event.key !== 'Enter' || belongsToWord(event.nativeEvent) || maxLines > 1) return;
    event.preventDefault();
    submit();
  };

  const shared = {
    id,
    className: css.input,
    value: shown,
    placeholder: hintText,
    maxLength,
    enterKeyHint: textInputAction,
    ...keyboardFor(inputMode),
    'aria-label': label ?? hintText,
    'aria-invalid': errorText ? true : undefined,
    onChange: (event: { target: Input }) => change(event.target.value),
    onKeyDown: handleKey,
    onBlur: leave,
  };
  const isLong = maxLines > 1;
  return (
    <label
      htmlFor={id}
      className={classes(css.field, errorText && css.wrong, className)}
      style={{ blockSize: height ?? (isLong ? undefined : 32), paddingBlock: isLong ? 12 : 0, ...style }}
    >
      {prefixIcon && <span className={css.prefix}>{prefixIcon}</span>}
      {isLong ? (
        <textarea ref={input as Ref<HTMLTextAreaElement>} rows={maxLines} {...shared} />
      ) : (
        <input ref={input as Ref<HTMLInputElement>} {...shared} />
      )}
      {showCounter && maxLength !== undefined && <TextCounter text={shown} maxLength={maxLength} />}
      {suffixIcon && <span className={css.suffix}>{suffixIcon}</span>}
    </label>
  );
}
