import {
  type InputHTMLAttributes,
  type KeyboardEvent,
  type Ref,
  type TextareaHTMLAttributes,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react';
import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { classes } from '../elements/classes.ts';
import { GrowingTextArea } from '../elements/growing_text_area.tsx';
import type { SaveDraft } from './draft.ts';
import css from './draft_text_field.module.css';
import { useDraft, useKeptWords } from './use_draft.ts';
import { useGoingOn } from './use_going_on.ts';

type OwnProps = 'value' | 'defaultValue' | 'onChange' | 'ref' | 'onSubmit';

interface Shared {
  /** The text as it is stored. */
  readonly text: string;
  /** The same as people write it, without the signs that only make it easy to read. It stands there while they do. */
  readonly plainText?: string;
  /**
   * Where it is stored, so that the next start finds what was typed right before the app's end. Null for passwords
   * and keys: they are never put aside.
   */
  readonly place: TextPlace | null;
  /** Stores it. The text is handed on as typed; trim it here where the stored one has no outer blanks. */
  readonly onSave: SaveDraft;
  /** False for what makes no sense half typed: it is stored when the field is left, or on Enter. */
  readonly savesInPauses?: boolean;
  /** Escape gives back the text that was there when the writing began. Who moves the focus then stores it. */
  readonly givesBack?: boolean;
  /** Hears of every letter at once, as for a counter or a preview. */
  readonly onTextChanged?: (text: string) => void;
  /** Enter, or "done" on a phone's keyboard, once the text is on its way to be stored. */
  readonly onSubmitted?: (text: string) => void;
}

type LineProps = Shared & { lines?: 1; ref?: Ref<HTMLInputElement> } & Omit<
    InputHTMLAttributes<HTMLInputElement>,
    OwnProps
  >;
/** Grows with its text. With 'any' Enter begins a new line; with 'wrapped' the text is one, however many it takes. */
type ParagraphProps = Shared & { lines: 'any' | 'wrapped'; ref?: Ref<HTMLTextAreaElement> } & Omit<
    TextareaHTMLAttributes<HTMLTextAreaElement>,
    OwnProps
  >;

/**
 * The field for every text that is stored as it is typed: names, titles, cells. Without a frame of its
 * own; it takes the look of its place.
 */
export function DraftTextField({
  text,
  plainText = text,
  place,
  onSave,
  savesInPauses,
  givesBack = false,
  onTextChanged,
  onSubmitted,
  lines = 1,
  className,
  ref,
  ...rest
}: LineProps | ParagraphProps) {
  const { text: shownText, draft } = useDraft(text, place, { plainText, savesInPauses });
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const isRefused = useKeptWords(place)?.isRefused;
  useImperativeHandle(ref as Ref<HTMLElement>, () => field.current!);
  const resume = useEffectEvent(() => draft.resume(text, onSave));
  useLayoutEffect(() => resume(), []);
  useGoingOn(field, place, (typed) => {
    draft.arrive(text, plainText);
    if (typed !== text) draft.change(typed, onSave);
  });
  const begunWith = useRef(plainText);
  const isPressed = useRef(false);
  const enterPlain = () => {
    showPlain(field.current!, plainText);
    draft.enter(plainText);
  };
  const begin = () => {
    begunWith.current = plainText;
    if (shownText !== text || plainText === text) {
      draft.enter(shownText);
    } else if (isPressed.current) {
      // The caret goes first to where the shown text was pressed.
      draft.enter(text);
      setTimeout(() => {
        if (document.activeElement === field.current && field.current?.value === text) enterPlain();
      });
    } else {
      enterPlain();
    }
  };
  const submit = () => {
    void draft.flush();
    onSubmitted?.(shownText);
  };
  const shared = {
    ref: field,
    className: classes(css.field, className),
    value: shownText,
    'aria-invalid': isRefused || undefined,
    onChange: ({ target, nativeEvent }: { target: { value: string }; nativeEvent: Event }) => {
      // Some phones' keyboards don't say that it was Enter.
      const isEnter = (nativeEvent as InputEvent).inputType === 'insertLineBreak';
      if (lines === 'wrapped' && isEnter) return submit();
      const typed = lines === 'wrapped' ? target.value.replace(/\s*\n\s*/g, ' ') : target.value;
      draft.change(typed, onSave);
      onTextChanged?.(typed);
    },
    onMouseDown: () => {
      isPressed.current = true;
      setTimeout(() => {
        isPressed.current = false;
      });
    },
    onCompositionStart: () => draft.compose(true),
    onCompositionEnd: () => draft.compose(false),
    onFocus: (event: never) => {
      begin();
      rest.onFocus?.(event);
    },
    onBlur: (event: never) => {
      draft.leave();
      rest.onBlur?.(event);
    },
    onKeyDown: (event: KeyboardEvent<never>) => {
      rest.onKeyDown?.(event);
      // What ends a composed word belongs to the word.
      if (belongsToWord(event.nativeEvent) || event.defaultPrevented) return;
      if (event.key === 'Escape' && givesBack && shownText !== begunWith.current) {
        draft.change(begunWith.current, onSave);
      }
      if (event.key !== 'Enter' || lines === 'any') return;
      // What closes now may give the focus to a button, which the same key would press.
      event.preventDefault();
      submit();
    },
  };
  if (lines !== 1) {
    const hint = lines === 'wrapped' ? 'done' : undefined;
    return (
      <GrowingTextArea enterKeyHint={hint} {...(rest as Omit<ParagraphProps, keyof Shared>)} {...shared} />
    );
  }
  return <input type="text" enterKeyHint="done" {...(rest as Omit<LineProps, keyof Shared>)} {...shared} />;
}

/** Replaces the shown text by the plain one. If React did so, the caret would go to the end. */
function showPlain(field: HTMLInputElement | HTMLTextAreaElement, plainText: string): void {
  const { value, selectionStart, selectionEnd } = field;
  const placeOf = (place: number | null) => {
    let at = 0;
    for (const sign of value.slice(0, place ?? undefined)) if (sign === plainText[at]) at++;
    return at;
  };
  field.value = plainText;
  field.setSelectionRange(placeOf(selectionStart), placeOf(selectionEnd));
}
