/*
 * Holds writeMessage to the bytes that the library's toBinary gives. The random messages come from
 * the schemas' own descriptions: valuesOf makes a field, messagesOf a message, and they call each
 * other with a depth that falls at each nested message. Fixed cases add a huge text, unknown
 * fields and a Map.
 */
import { create, type DescField, type DescMessage, ScalarType, toBinary } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { coreEvents } from '~/bridge/protocol/events.ts';
import { notificationKinds } from '~/bridge/protocol/notifications.ts';
import { MetaPBSchema } from '~proto/document_pb.ts';
import { FFIResponseSchema, NuvexErrorSchema } from '~proto/envelope_pb.ts';
import { SubscribeObjectSchema } from '~proto/notification_pb.ts';
import { writeMessage } from './message_writer.ts';

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

/**
 * Lengths of 127 and 128 bytes lie on both sides of the step from a one-byte to a two-byte length.
 * The 40 three-byte characters make 120 bytes, though they count as short for the writer, which
 * then has to turn from its plain loop to the encoder.
 */
const texts = fc.oneof(
  fc.string({ maxLength: 10 }),
  fc.constantFrom('', '\ud800', 'x'.repeat(127), 'x'.repeat(128), '語'.repeat(40)),
);

/** The library leaves that one out. */
const keys = texts.filter((text) => text !== '__proto__');

/**
 * A scalar type that a sent message comes to use needs an entry here and one in the writer's
 * `scalarWriters`.
 */
const scalars: { [Type in ScalarType]?: fc.Arbitrary<unknown> } = {
  [ScalarType.STRING]: texts,
  [ScalarType.BYTES]: fc.uint8Array({ maxLength: 9 }),
  [ScalarType.BOOL]: fc.boolean(),
  [ScalarType.INT32]: fc.integer(),
  [ScalarType.UINT32]: fc.nat(),
  [ScalarType.INT64]: fc.bigInt({ min: -(2n ** 63n), max: 2n ** 63n - 1n }),
  [ScalarType.DOUBLE]: fc.double(),
};

const sometimes = (value: fc.Arbitrary<unknown>) => fc.option(value, { nil: undefined });

function valuesOf(field: DescField, depth: number): fc.Arbitrary<unknown> {
  const single = field.message
    ? messagesOf(field.message, depth - 1)
    : field.enum
      ? fc.constantFrom(...field.enum.values.map((value) => value.number))
      : scalars[field.scalar!]!;
  // From a depth of 2, messages nest two levels below the outermost; deeper ones stay unset, in
  // lists and maps too.
  if (field.message && depth === 0) return fc.constant(undefined);
  if (field.fieldKind === 'list') return sometimes(fc.array(single, { maxLength: 2 }));
  if (field.fieldKind === 'map') return sometimes(fc.dictionary(keys, single, { maxKeys: 2 }));
  return sometimes(single);
}

function messagesOf(schema: DescMessage, depth: number): fc.Arbitrary<object> {
  // valuesOf builds `single` before it looks at the depth, so depth 0 arrives here as -1. Without
  // this stop a type that contains itself would recurse forever.
  if (depth < 0) return fc.constant({});
  return fc.record(
    Object.fromEntries(schema.fields.map((field) => [field.localName, valuesOf(field, depth)])),
  );
}

test('writes every message that the core sends as the library does', () => {
  const sent = new Set<DescMessage>([FFIResponseSchema, NuvexErrorSchema, SubscribeObjectSchema]);
  for (const { answer } of Object.values(coreEvents)) if (answer) sent.add(answer);
  for (const { payload } of Object.values(notificationKinds)) if (payload) sent.add(payload);
  for (const schema of sent) {
    for (const message of fc.sample(messagesOf(schema, 2), { numRuns: 10 })) {
      const expected = create(schema, message as Record<string, unknown>);
      const bytes = hex(toBinary(schema, expected));
      expect(hex(writeMessage(schema, message))).toBe(bytes);
      // Bare members leave unset fields undefined, while a created message holds defaults such as
      // empty lists. Both must give the same bytes.
      expect(hex(writeMessage(schema, expected))).toBe(bytes);
    }
  }
});

test('writes a text of 10 MB', () => {
  const message = create(NuvexErrorSchema, { msg: 'ä'.repeat(5_000_000) });
  expect(hex(writeMessage(NuvexErrorSchema, message))).toBe(hex(toBinary(NuvexErrorSchema, message)));
});

test('keeps what a newer version has added to a message', () => {
  // The data includes its own length, 1, before the byte 65, so the writer adds only the tag, 99 *
  // 8 + 2 = 794.
  const unknown = [{ no: 99, wireType: 2, data: new Uint8Array([1, 65]) }];
  const message = { ...create(NuvexErrorSchema, { msg: 'x' }), $unknown: unknown };
  expect(writeMessage(NuvexErrorSchema, message)).toEqual(toBinary(NuvexErrorSchema, message));
});

test('takes a Map for an object with any keys', () => {
  const textMap = { b: '[]', a: 'x' };
  const bytes = hex(toBinary(MetaPBSchema, create(MetaPBSchema, { textMap })));
  expect(hex(writeMessage(MetaPBSchema, { textMap: new Map(Object.entries(textMap)) }))).toBe(bytes);
});
