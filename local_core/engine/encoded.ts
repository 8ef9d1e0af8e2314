import { create, type DescMessage, type MessageInitShape, toBinary } from '@bufbuild/protobuf';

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
  return message instanceof Encoded ? message.bytes : toBinary(schema, create(schema, message));
}
