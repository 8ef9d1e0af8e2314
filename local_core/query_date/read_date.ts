import { parse } from 'chrono-node/en';
import { wallClockText } from '~/base/calendar_day.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../engine/refusal.ts';

/** Nobody describes a day at more length, and a whole book would keep the core busy for a minute. */
const longestText = 200;

/** The day that an English text names, as local date and time; without a time in it, the present one. */
export function readDate(text: string, now: Date): string {
  const [found] = text.length <= longestText ? parse(text, now) : [];
  const date = found?.start.date();
  if (!date || Number.isNaN(date.getTime())) {
    return refuse(ErrorCode.InvalidDateTimeFormat, 'No date was found in this text.');
  }
  if (!found?.start.isCertain('hour')) date.setHours(now.getHours(), now.getMinutes(), now.getSeconds());
  return wallClockText(date).replace(/\.\d+$/, '');
}
