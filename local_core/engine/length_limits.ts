import { longestShortText } from '~/base/short_text.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from './refusal.ts';

const largestRecord = 10_000;

/** For names, icons and the like, which are read with every list that they stand in. Gives the text back. */
export function checkShort(text: string): string {
  return text.length <= longestShortText
    ? text
    : refuse(ErrorCode.InvalidParams, 'This text is too long. 1,000 characters fit here.');
}

/** For encoded records that are read and written as a whole, such as a reminder. Gives the record back. */
export function checkRecord(record: Uint8Array): Uint8Array {
  return record.length <= largestRecord
    ? record
    : refuse(ErrorCode.InvalidParams, 'There is more in this than can be stored here.');
}
