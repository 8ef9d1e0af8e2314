import {
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  type TextareaHTMLAttributes,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { growWithText } from '~/ui_kit/elements/growing_text_area.tsx';
import { isInOpenText } from '~/ui_kit/elements/open_text.ts';
import css from './key_field.module.css';

interface KeyFieldProps
  extends Pick<
    TextareaHTMLAttributes<HTMLTextAreaElement>,
    | 'aria-label'
    | 'aria-invalid'
    | 'autoCapitalize'
    | 'autoCorrect'
    | 'className'
    | 'inputMode'
    | 'onBlur'
    | 'onPaste'
    | 'readOnly'
  > {
  readonly ref?: Ref<KeyFieldHandle>;
  /** What stands there already. */
  readonly words?: string;
  /** Stands before the text. */
  readonly mark?: ReactNode;
  /** Gets the whole text with each letter, and again when a composed word is complete. Returns whether the field is to show it. */
  readonly onTyped: (text: string, isComposing: boolean) => boolean;
  readonly onKeyDown?: (event: KeyboardEvent<HTMLTextAreaElement>) => void;
}

export interface KeyFieldHandle {
  /** Undefined while a word is composed: any change of the field would end it. */
  readonly text: HTMLTextAreaElement | undefined;
  /** Shows the text with the caret at its end. */
  readonly open: () => void;
  /** Hides the text. The field keeps the focus. */
  readonly close: () => void;
}

/**
 * The field that has the focus for what is around it, such as a table's cell. It is invisible and holds `words`, all
 * selected: so a screen reader reads them, the first letter replaces them, and a composed word begins as in any text field.
 * It becomes visible when something is written in it.
 */
export function KeyField(props: KeyFieldProps) {
  const { ref, words = '', mark, className, onTyped, onKeyDown, ...rest } = props;
  const field = useRef<HTMLTextAreaElement>(null);
  const [isOpen, setOpen] = useState(false);
  /** The present state, which may not be drawn yet. */
  const now = useRef({ isOpen, isComposing: false }).current;
  const holdWords = () => {
    const { current: text } = field;
    if (!text || now.isOpen || now.isComposing) return;
    if (text.value !== words) text.value = words;
    // In Safari `select` also moves the focus.
    if (document.activeElement === text) text.select();
  };
  useLayoutEffect(holdWords);
  useLayoutEffect(() => {
    // Only what is drawn open has the lines that will be seen.
    if (!isOpen) return;
    const text = field.current!;
    growWithText(text);
    text.scrollTop = text.scrollHeight;
  }, [isOpen]);
  const show = (isOpen: boolean) => {
    now.isOpen = isOpen;
    setOpen(isOpen);
    if (isOpen) growWithText(field.current!);
    else holdWords();
  };
  useImperativeHandle(ref, () => ({
    get text() {
      return now.isComposing ? undefined : (field.current ?? undefined);
    },
    open: () => {
      const text = field.current!;
      show(true);
      text.setSelectionRange(text.value.length, text.value.length);
    },
    close: () => show(false),
  }));

  const take = (isComposing: boolean) => show(onTyped(field.current!.value, isComposing));
  /** Set between the end of a composed word and the next event: in Korean one key ends a sign and begins the next. */
  const ending = useRef<ReturnType<typeof setTimeout>>(undefined);
  const endWord = () => {
    const isEnding = ending.current !== undefined;
    clearTimeout(ending.current);
    ending.current = undefined;
    if (isEnding && now.isOpen && field.current) take(false);
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a click beside the text keeps the focus in it
    <span
      className={classes(css.around, className)}
      data-open={isOpen || undefined}
      onMouseDown={(event) => event.target !== field.current && event.preventDefault()}
    >
      {mark}
      <textarea
        {...rest}
        ref={field}
        rows={1}
        tabIndex={-1}
        enterKeyHint="next"
        className={css.field}
        onFocus={holdWords}
        onKeyDown={(event) => {
          if (!belongsToWord(event.nativeEvent)) endWord();
          // Keys such as Shift and an arrow may have changed the selection.
          holdWords();
          onKeyDown?.(event);
        }}
        onInput={({ nativeEvent }) => take((nativeEvent as InputEvent).isComposing)}
        onCompositionStart={() => {
          now.isComposing = true;
          clearTimeout(ending.current);
        }}
        onCompositionEnd={() => {
          now.isComposing = false;
          ending.current = setTimeout(endWord);
        }}
      />
    </span>
  );
}

/** The field in a cell. Only the selected cell has one, and only where there is a mouse. */
export const keyFieldIn = (place: Element): HTMLElement | null =>
  place.querySelector<HTMLElement>(`.${css.field}`);

/** Whether an event comes from a text that is being edited. A `KeyField` is one while it is visible. */
export const isInWriting = (event: { readonly target: EventTarget }): boolean =>
  isInOpenText(event) && !(event.target as Element).matches(`:not([data-open]) > .${css.field}`);
