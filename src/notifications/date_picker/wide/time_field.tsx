/*
 * Holds what somebody types as a time until it can be read, and only then hands it to the owner.
 * Enter and leaving the field both lead to `submit`. A text that can't be read stays in the field
 * with a reason below it, and is remembered in case the field disappears.
 */
import { useState } from 'react';
import { writeTime } from '~/base/writing/time_of_day.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import type { TimeOfDay } from '~/ui_kit/pickers/time_wheel.tsx';
import { currentLocale, currentWriting, t } from '~/ui_kit/translations/index.ts';
import type { TimeFormatPB } from '~proto/type_option_pb.ts';
import { readTime } from './read_time.ts';
import { TypedField } from './typed_field.tsx';
import { useUnreadWords } from './unread_words.ts';

interface TimeFieldProps {
  /** The time as the date's owner writes it. */
  readonly text: string;
  readonly timeFormat: TimeFormatPB;
  readonly onChanged: (time: TimeOfDay) => void;
}

/** A time of day to be typed. It counts on Enter, and when the field is left. */
export function TimeField({ text, timeFormat, onChanged }: TimeFieldProps) {
  // Undefined while nothing is being typed: the field then shows `text`.
  const [typed, setTyped] = useState<string>();
  const [isWrong, setWrong] = useState(false);
  const { remember, forget } = useUnreadWords(t('grid.field.invalidTimeFormat'));
  const submit = () => {
    // After Enter has submitted a time, leaving the field comes here again with nothing typed, so
    // `onChanged` isn't called twice.
    if (typed === undefined) return;
    const time = readTime(typed, currentWriting());
    setWrong(!time);
    if (!time) return remember(typed);
    forget();
    // Lets the field show the owner's `text` again, which may write the time differently: "1730"
    // can come back as "17:30".
    setTyped(undefined);
    onChanged(time);
  };
  // One in the afternoon shows which clock is meant, as 13 and 1 differ.
  const example = t('grid.field.timeExample', {
    time: writeTime(new Date(2001, 0, 1, 13), { timeFormat, locale: currentWriting() }),
  });
  return (
    <TypedField
      aria-label={new Intl.DisplayNames(currentLocale(), { type: 'dateTimeField' }).of('hour')}
      reason={isWrong ? `${t('grid.field.invalidTimeFormat')}. ${example}` : undefined}
      value={typed ?? text}
      onChange={({ target }) => {
        setTyped(target.value);
        setWrong(false);
        forget();
      }}
      onBlur={submit}
      onKeyDown={({ key, nativeEvent }) => {
        // An Enter that still belongs to a word being composed mustn't submit half a text.
        if (key === 'Enter' && !belongsToWord(nativeEvent)) submit();
      }}
    />
  );
}
