import { useEffect, useId, useLayoutEffect, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { today } from '~/base/today.ts';
import { splitMoment } from '~/base/writing/read_moment.ts';
import { readTypedDay } from '~/base/writing/read_typed_day.ts';
import { type DayWriting, writeDay } from '~/base/writing/write_day.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import type { TimeOfDay } from '~/ui_kit/pickers/time_wheel.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './desktop_date_picker.module.css';
import { readTime } from './read_time.ts';
import { useUnreadWords } from './unread_words.ts';

interface DayFieldProps {
  /** What a screen reader calls it. */
  readonly label: string;
  /** It then shows what it would hold. */
  readonly disabled: boolean;
  /** The day as its owner writes it; empty without a date. */
  readonly text: string;
  readonly writing: DayWriting;
  /** Somebody is typing already. */
  readonly takesFocus: boolean;
  /** Answers false for a day that is refused. A time is there if somebody has typed one. */
  readonly onChanged: (day: Date, time?: TimeOfDay) => boolean;
  /** With Enter or Tab, where that leads on to another place. */
  readonly onLeft?: ((to: 'next' | 'below') => void) | undefined;
}

/** A day to be typed. It counts on Enter, and when the field is left. */
export function DayField({ label, disabled, text, writing, takesFocus, onChanged, onLeft }: DayFieldProps) {
  const [typed, setTyped] = useState<string>();
  const [isWrong, setWrong] = useState(false);
  const [shown, setShown] = useState(text);
  if (shown !== text) {
    setShown(text);
    // What can't be read gives way to a day that is chosen in the calendar.
    if (isWrong) setTyped(undefined);
    setWrong(false);
  }
  const { remember, forget } = useUnreadWords(t('grid.field.invalidDate'));
  // biome-ignore lint/correctness/useExhaustiveDependencies: another day was chosen
  useEffect(forget, [text]);
  const present = writeDay(useStore(today), writing);
  const field = useRef<HTMLInputElement>(null);
  const hint = useId();
  const [isAwaited] = useState(takesFocus);
  useLayoutEffect(() => {
    // What was typed already stands before it, in place of what was there.
    if (isAwaited) field.current!.focus();
  }, [isAwaited]);
  /** False when it can't be read or is refused: it then stays, to be mended. */
  const submit = (): boolean => {
    // Whoever has only emptied the field finds the day in it again.
    if (!typed?.trim()) {
      setTyped(undefined);
      return true;
    }
    const read = readTyped(typed, writing);
    setWrong(!read);
    if (read) forget();
    else remember(typed);
    if (!read || !onChanged(read.day, read.time)) return false;
    setTyped(undefined);
    return true;
  };
  return (
    <>
      <input
        ref={field}
        aria-label={label}
        aria-invalid={isWrong || undefined}
        aria-describedby={isWrong ? hint : undefined}
        disabled={disabled}
        placeholder={disabled ? label : present}
        value={typed ?? text}
        onFocus={({ target }) => target.select()}
        onChange={({ target }) => {
          setTyped(target.value);
          setWrong(false);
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
          if (submit()) onLeft?.(leavesTo);
        }}
      />
      {isWrong && (
        <p id={hint} role="alert" className={css.wrong}>
          {t('grid.field.invalidDate')}
        </p>
      )}
    </>
  );
}

/** A day, or a day and a time: "May 5, 16:30". */
function readTyped(text: string, writing: DayWriting): { day: Date; time?: TimeOfDay } | undefined {
  const now = new Date();
  const mereDay = readTypedDay(text, now, writing);
  if (mereDay) return { day: mereDay };
  const moment = splitMoment(text, writing.locale);
  const day = moment && readTypedDay(moment.day, now, writing);
  const time = moment && readTime(moment.clock, writing.locale);
  return day && time && { day, time };
}
