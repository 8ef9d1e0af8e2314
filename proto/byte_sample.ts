import { create, type DescMessage, fromBinary, type MessageInitShape, toBinary } from '@bufbuild/protobuf';
import { expect } from 'vitest';

/** A message beside the very bytes that stored files and other cores hold for it. */
export const sample = <Schema extends DescMessage>(
  what: string,
  schema: Schema,
  hex: string,
  value: MessageInitShape<Schema>,
) => ({ what, schema: schema as DescMessage, hex, value: create(schema, value) });

export function expectBothWays({ schema, hex, value }: ReturnType<typeof sample>): void {
  const bytes = Uint8Array.from(Buffer.from(hex.replaceAll(' ', ''), 'hex'));
  const read = fromBinary(schema, bytes);
  expect(read).toEqual(value);
  expect(Buffer.from(toBinary(schema, read)).toString('hex')).toBe(hex.replaceAll(' ', ''));
}
