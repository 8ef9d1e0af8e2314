import type { DescMessage, MessageInitShape } from '@bufbuild/protobuf';
import { writeMessage } from './message_writer.ts';

/** A message that is already in its encoded form, where building it from members would take too long. */
export class Encoded {
  readonly bytes: Uint8Array;

  constructor(bytes: Uint8Array) {
    this.bytes = bytes;
  }
}

export function encode<Schema extends DescMessage>(
  schema: Schema,
  message: MessageInitShape<Schema> | Encoded,
): Uint8Array {
  return message instanceof Encoded ? message.bytes : writeMessage(schema, message);
}
