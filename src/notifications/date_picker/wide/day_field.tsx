import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { today } from '~/base/today.ts';
import { type DayWriting, writeDay } from '~/base/writing/write_day.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { TypedDay } from '../chosen_date.ts';
import { readTyped } from './typed_day.ts';
import { TypedField } from './typed_field.tsx';
import { useUnreadWords } from './unread_words.ts';

interface DayFieldProps {
  /** What a screen reader calls it. */
  readonly label: string;
  /** Set while the date has no such day: the field shows its label, and calls this on a click or a letter. */
  readonly onWanted?: (() => void) | undefined;
  /** The day as its owner writes it; empty without a date. */
  readonly text: string;
  readonly writing: DayWriting;
  /** Somebody is typing already. */
  readonly takesFocus: boolean;
  /** Answers false for a day that is refused. */
  readonly onChanged: (typed: TypedDay) => boolean;
  /** Takes what the field can't read by itself, such as "next friday". Answers false when that is no date, either. */
  readonly onWords: (words: string) => Promise<boolean>;
  /** What was typed here before and is no date. It is there again, to be mended. */
  readonly refused?: string | undefined;
  /** Gets what was typed when the field is left before it is read. Without this, a message says that it isn't used. */
  readonly onUnread?: ((words: string) => void) | undefined;
  /** With Enter or Tab, where that leads on to another place. */
  readonly onLeft?: ((to: 'next' | 'below') => void) | undefined;
}

/** A day to be typed. It counts on Enter, and when the field is left. */
export function DayField(props: DayFieldProps) {
  const { label, onWanted, text, writing, takesFocus, onChanged, onWords, refused, onUnread, onLeft } = props;
  const [typed, setTyped] = useState(refused);
  /** What was typed when the field was left last, and is being read or no date. */
  const [left, setLeft] = useState(refused);
  const [isWrong, setWrong] = useState(refused !== undefined);
  const [shown, setShown] = useState(text);
  if (shown !== text) {
    setShown(text);
    // What can't be read gives way to a day that is chosen in the calendar.
    if (typed === left) setTyped(undefined);
    setWrong(false);
  }
  const { remember, forget } = useUnreadWords(t('grid.field.invalidDate'), onUnread);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another day was chosen
  useEffect(forget, [text]);
  const present = writeDay(useStore(today), writing);
  const field = useRef<HTMLInputElement>(null);
  const [isAwaited] = useState(takesFocus);
  useLayoutEffect(() => {
    // What was typed already stands before it, in place of what was there.
    if (isAwaited) field.current!.focus();
  }, [isAwaited]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the day has come under the caret
  useLayoutEffect(() => {
    const { current: input } = field;
    if (input === document.activeElement && typed === undefined) input?.select();
  }, [text]);
  const take = (read: TypedDay): boolean => {
    forget();
    if (!onChanged(read)) return false;
    setTyped(undefined);
    return true;
  };
  /** Set once a key has led on to another place. The field is about to go, and its text was passed on. */
  const isLeft = useRef(false);
  const asked = useRef<string>(undefined);
  const ask = async (words: string) => {
    setLeft(words);
    asked.current = words;
    const isRead = await onWords(words);
    // Somebody has typed on.
    if (asked.current !== words) return;
    if (isRead) return setTyped(undefined);
    setWrong(true);
    remember(words);
  };
  /** False when it can't be read at once or is refused: it then stays, to be mended. */
  const submit = (): boolean => {
    if (isLeft.current) return true;
    // An emptied field shows its day again.
    if (!typed?.trim()) {
      if (typed !== undefined) onUnread?.('');
      setTyped(undefined);
      return true;
    }
    if (typed === left) return false;
    const read = readTyped(typed, writing);
    if (!read) void ask(typed);
    return read !== undefined && take(read);
  };
  /** Passes on what only the core can read, so that Enter and Tab needn't wait. False when there is nothing. */
  const leaveWords = (): boolean => {
    if (!typed?.trim() || readTyped(typed, writing)) return false;
    forget();
    if (!onUnread) void ask(typed);
    else if (typed !== refused) onUnread(typed);
    isLeft.current = true;
    return true;
  };
  return (
    <TypedField
      ref={field}
      aria-label={label}
      reason={isWrong ? t('grid.field.invalidDate') : undefined}
      data-unwanted={onWanted && ''}
      placeholder={onWanted ? label : present}
      value={typed ?? text}
      onClick={onWanted}
      onChange={({ target }) => {
        onWanted?.();
        setTyped(target.value);
        setLeft(undefined);
        setWrong(false);
        asked.current = undefined;
        forget();
      }}
      onBlur={() => {
        // A day that is refused leaves the field with the keys, as it would hide the one that holds.
        if (!submit() && typed && readTyped(typed, writing)) setTyped(undefined);
      }}
      onKeyDown={(event) => {
        const leavesTo = !event.shiftKey && ({ Enter: 'below', Tab: 'next' } as const)[event.key];
        if (!leavesTo || belongsToWord(event.nativeEvent)) return;
        if (leavesTo === 'next' && !onLeft) return;
        event.preventDefault();
        if ((onLeft && leaveWords()) || submit()) onLeft?.(leavesTo);
      }}
    />
  );
}
