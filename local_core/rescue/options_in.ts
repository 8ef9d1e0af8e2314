import { fromBinary, toBinary } from '@bufbuild/protobuf';
import { type SelectOptionPB, SelectOptionPBSchema } from '~proto/type_option_pb.ts';

/** The options of a select field that are whole, from its type option that has damaged places. */
export function optionsIn(bytes: Uint8Array): SelectOptionPB[] {
  const options: SelectOptionPB[] = [];
  for (let at = 0; at < bytes.length; ) {
    const found = optionAt(bytes, at);
    if (found) options.push(found.option);
    at = found?.end ?? at + 1;
  }
  return options;
}

/** How a message begins that holds options: each is a part of its own, with its length in front. */
const startOfOption = 0x0a;

function optionAt(bytes: Uint8Array, at: number): { option: SelectOptionPB; end: number } | undefined {
  if (bytes[at] !== startOfOption) return undefined;
  const isLong = bytes[at + 1]! > 127;
  const length = isLong ? (bytes[at + 1]! & 127) + bytes[at + 2]! * 128 : bytes[at + 1]!;
  const start = at + (isLong ? 3 : 2);
  const end = start + length;
  if (!(end <= bytes.length)) return undefined;
  try {
    const option = fromBinary(SelectOptionPBSchema, bytes.subarray(start, end), { readUnknownFields: false });
    // Other bytes may read as one, too, but have more in them, or less.
    const isWhole = option.id && option.name && toBinary(SelectOptionPBSchema, option).length === length;
    return isWhole ? { option, end } : undefined;
  } catch {
    return undefined;
  }
}
