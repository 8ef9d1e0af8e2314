/*
 * Draws a one-line input that can hide its text, with a message beneath it when something is
 * wrong. The text lives in the component's own state: each change is stored there and then
 * reported to the owner. Whether it is hidden is a second state, which the eye button flips and
 * which sets the input's type. The error comes from the owner; it colours the frame, describes the
 * input to a screen reader and draws the focus.
 */
import {
  type HTMLAttributes,
  type HTMLInputAutoCompleteAttribute,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { type IconName, SvgIcon } from '../icons/svg_icon.tsx';
import { t } from '../translations/index.ts';
import { classes } from './classes.ts';
import { SmallIconButton } from './icon_buttons.tsx';
import css from './text_field.module.css';

interface ObscurableTextFieldProps {
  hintText: string;
  /** The field's name for a screen reader, where the hint is an example. */
  label?: string;
  /**
   * Read at the first drawing only; a later value doesn't replace what is in the field.
   */
  initialText?: string;
  onChanged?: (text: string) => void;
  /**
   * Gets no text: an owner that needs it keeps what `onChanged` last reported.
   */
  onSubmitted?: () => void;
  /** The text is a secret: it starts hidden, and an eye shows it. */
  obscureToggle?: boolean;
  obscuredIcon?: IconName;
  visibleIcon?: IconName;
  /** What is wrong with the text, in a sentence. */
  errorText?: string;
  /**
   * Gives way to the error's own colour while `errorText` is set.
   */
  borderColor?: string;
  keyboardType?: HTMLAttributes<HTMLElement>['inputMode'];
  autoComplete?: HTMLInputAutoCompleteAttribute;
  autoFocus?: boolean;
}

/** The field of the sign-in screens, with its error below it. */
export function ObscurableTextField({
  hintText,
  label = hintText,
  initialText = '',
  onChanged,
  onSubmitted,
  obscureToggle = false,
  obscuredIcon = '24x/show',
  visibleIcon = '24x/hide',
  errorText = '',
  borderColor,
  keyboardType,
  autoComplete = obscureToggle ? 'current-password' : undefined,
  autoFocus = false,
}: ObscurableTextFieldProps) {
  const [obscured, setObscured] = useState(obscureToggle);
  const [text, setText] = useState(initialText);
  const problem = useId();
  const input = useRef<HTMLInputElement>(null);
  // A boolean, so that the effect below doesn't take the focus again when one message merely
  // replaces another.
  const isWrong = errorText !== '';
  useLayoutEffect(() => {
    // What is wrong can be mended at once.
    if (autoFocus || isWrong) input.current!.focus({ preventScroll: true });
  }, [autoFocus, isWrong]);
  return (
    <div className={css.obscurable}>
      <label
        className={classes(css.field, errorText && css.wrong)}
        style={{ borderColor: errorText ? undefined : borderColor }}
      >
        <input
          ref={input}
          className={css.input}
          type={obscured ? 'password' : 'text'}
          value={text}
          placeholder={hintText}
          aria-label={label}
          aria-invalid={errorText ? true : undefined}
          aria-describedby={errorText ? problem : undefined}
          inputMode={keyboardType}
          autoComplete={autoComplete}
          autoCapitalize="none"
          spellCheck={false}
          onChange={(event) => {
            setText(event.target.value);
            onChanged?.(event.target.value);
          }}
          onKeyDown={(event) => event.key === 'Enter' && !belongsToWord(event.nativeEvent) && onSubmitted?.()}
        />
        {obscureToggle && text !== '' && (
          <SmallIconButton
            label={t(obscured ? 'button.showText' : 'button.hideText')}
            icon={<SvgIcon icon={obscured ? obscuredIcon : visibleIcon} size={16} />}
            onPressed={() => setObscured(!obscured)}
          />
        )}
      </label>
      <span className={classes(css.problem, errorText && css.shown)} role="alert" id={problem}>
        <span>{errorText}</span>
      </span>
    </div>
  );
}
