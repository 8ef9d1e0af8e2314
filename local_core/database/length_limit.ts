import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../engine/refusal.ts';

/** Longer texts belong on a page. In a table each one is read and sent with every look at its cell. */
const longest = 1_000_000;

/** Refuses what is too long for a table, and gives the rest back. */
export function checkLength<Text extends string | Uint8Array>(text: Text): Text {
  return text.length <= longest
    ? text
    : refuse(ErrorCode.InvalidParams, 'This text is too long for a table.');
}
