import { type DescField, type DescMessage, ScalarType } from '@bufbuild/protobuf';

type Members = Readonly<Record<string, unknown>>;
type WriteMember = (buffer: Buffer, message: Members) => void;

/** How each kind of message is written; worked out when the first one is. */
const writers = new Map<DescMessage, WriteMember[]>();

/**
 * The bytes of a message that is given by its members, those with default values left out. The same as the
 * library's `toBinary(schema, create(schema, message))` in a tenth of the time: a page tree or a document
 * has ten thousand parts, and each of them is one. Where the library has an object with any keys, a `Map`
 * will do, too.
 */
export function writeMessage(schema: DescMessage, message: object): Uint8Array {
  const buffer = new Buffer();
  writeMembers(buffer, schema, message as Members);
  return buffer.taken();
}

function writeMembers(buffer: Buffer, schema: DescMessage, message: Members): void {
  let members = writers.get(schema);
  if (!members) {
    members = [...schema.fields].sort((a, b) => a.number - b.number).map(writerOf);
    writers.set(schema, members);
  }
  for (const write of members) write(buffer, message);
  const unknown = message.$unknown as { no: number; wireType: number; data: Uint8Array }[] | undefined;
  for (const { no, wireType, data } of unknown ?? []) {
    buffer.varint(no * 8 + wireType);
    buffer.raw(data);
  }
}

const lengthDelimited = 2;

function writerOf(field: DescField): WriteMember {
  const { number, localName } = field;
  const tag = number * 8 + lengthDelimited;
  switch (field.fieldKind) {
    case 'message':
      return (buffer, message) => {
        const value = message[localName];
        if (value !== undefined) writePart(buffer, tag, field.message, value as Members);
      };
    case 'list': {
      const { message: part, scalar } = field;
      if (!part && scalar !== ScalarType.STRING) break;
      return (buffer, message) => {
        for (const item of (message[localName] as unknown[] | undefined) ?? []) {
          if (part) writePart(buffer, tag, part, item as Members);
          else writeText(buffer, tag, item as string);
        }
      };
    }
    case 'map': {
      const { message: part, scalar } = field;
      if (field.mapKey !== ScalarType.STRING || (!part && scalar !== ScalarType.STRING)) break;
      return (buffer, message) => {
        const entries = message[localName] as Members | ReadonlyMap<string, unknown> | undefined;
        if (!entries) return;
        for (const [key, value] of entries instanceof Map ? entries : Object.entries(entries)) {
          const start = buffer.open(tag);
          writeText(buffer, 8 + lengthDelimited, key);
          if (part) writePart(buffer, 16 + lengthDelimited, part, value as Members);
          else writeText(buffer, 16 + lengthDelimited, value as string);
          buffer.close(start);
        }
      };
    }
    case 'enum':
    case 'scalar': {
      const scalar = field.fieldKind === 'enum' ? ScalarType.INT32 : field.scalar;
      const writeScalar = scalarWriters[scalar];
      if (!writeScalar) break;
      const { wireType, isDefault, write } = writeScalar;
      const ownTag = number * 8 + wireType;
      // Without a presence of its own, a default value and none are the same.
      const isOptional = field.presence !== implicitPresence;
      return (buffer, message) => {
        const value = message[localName];
        if (value === undefined || (!isOptional && isDefault(value))) return;
        buffer.varint(ownTag);
        write(buffer, value);
      };
    }
  }
  throw new Error(`Nothing here writes a field like ${field}.`);
}

const implicitPresence = 2;

interface ScalarWriter {
  wireType: number;
  isDefault: (value: unknown) => boolean;
  write: (buffer: Buffer, value: unknown) => void;
}

const varintWriter: ScalarWriter = {
  wireType: 0,
  isDefault: (value) => value === 0,
  write: (buffer, value) => buffer.integer(value as number),
};

const scalarWriters: { [Type in ScalarType]?: ScalarWriter } = {
  [ScalarType.INT32]: varintWriter,
  [ScalarType.UINT32]: varintWriter,
  [ScalarType.INT64]: {
    wireType: 0,
    isDefault: (value) => value === 0n,
    write: (buffer, value) => buffer.integer64(value as bigint),
  },
  [ScalarType.BOOL]: {
    wireType: 0,
    isDefault: (value) => value === false,
    write: (buffer, value) => buffer.varint(value ? 1 : 0),
  },
  [ScalarType.DOUBLE]: {
    wireType: 1,
    isDefault: (value) => Object.is(value, 0),
    write: (buffer, value) => buffer.double(value as number),
  },
  [ScalarType.STRING]: {
    wireType: lengthDelimited,
    isDefault: (value) => value === '',
    write: (buffer, value) => buffer.text(value as string),
  },
  [ScalarType.BYTES]: {
    wireType: lengthDelimited,
    isDefault: (value) => (value as Uint8Array).length === 0,
    write: (buffer, value) => {
      buffer.varint((value as Uint8Array).length);
      buffer.raw(value as Uint8Array);
    },
  },
};

function writeText(buffer: Buffer, tag: number, text: string): void {
  buffer.varint(tag);
  buffer.text(text);
}

function writePart(buffer: Buffer, tag: number, schema: DescMessage, part: Members): void {
  const start = buffer.open(tag);
  writeMembers(buffer, schema, part);
  buffer.close(start);
}

const encoder = new TextEncoder();

/** Up to here the encoder takes longer than a plain loop. */
const shortText = 40;

/** Bytes that grow at their end. */
class Buffer {
  #bytes = new Uint8Array(256);
  #length = 0;

  taken(): Uint8Array {
    return this.#bytes.slice(0, this.#length);
  }

  /** A whole number from 0 on. */
  varint(value: number): void {
    this.#makeRoom(10);
    let rest = value;
    while (rest > 127) {
      this.#bytes[this.#length++] = (rest % 128) | 128;
      rest = Math.floor(rest / 128);
    }
    this.#bytes[this.#length++] = rest;
  }

  integer(value: number): void {
    if (!Number.isInteger(value)) throw new Error('A whole number is needed here.');
    if (value < 0) this.integer64(BigInt(value));
    else this.varint(value);
  }

  integer64(value: bigint): void {
    this.#makeRoom(10);
    let rest = BigInt.asUintN(64, value);
    while (rest > Number.MAX_SAFE_INTEGER) {
      this.#bytes[this.#length++] = Number(rest & 127n) | 128;
      rest >>= 7n;
    }
    this.varint(Number(rest));
  }

  double(value: number): void {
    this.#makeRoom(8);
    new DataView(this.#bytes.buffer).setFloat64(this.#length, value, true);
    this.#length += 8;
  }

  raw(bytes: Uint8Array): void {
    this.#makeRoom(bytes.length);
    this.#bytes.set(bytes, this.#length);
    this.#length += bytes.length;
  }

  /** A text behind its length. */
  text(text: string): void {
    this.#makeRoom(text.length * 3 + 1);
    const start = this.#start();
    if (text.length > shortText || !this.#plainText(text)) {
      const free = this.#bytes.subarray(start);
      this.#length = start + encoder.encodeInto(text, free).written;
    }
    this.close(start);
  }

  /** Begins a part whose length is known only at its end. */
  open(tag: number): number {
    this.varint(tag);
    this.#makeRoom(1);
    return this.#start();
  }

  /** Puts the length in front of the part that began at `start`. */
  close(start: number): void {
    const length = this.#length - start;
    if (length < 128) {
      this.#bytes[start - 1] = length;
      return;
    }
    let size = 2;
    while (length >= 128 ** size) size++;
    this.#makeRoom(size);
    this.#bytes.copyWithin(start + size - 1, start, this.#length);
    this.#length = start - 1;
    this.varint(length);
    this.#length += length;
  }

  /** Leaves a byte for a length, which is enough for most. */
  #start(): number {
    return ++this.#length;
  }

  /** Writes what is a byte a character, much faster than the encoder. False when it met something else. */
  #plainText(text: string): boolean {
    for (let i = 0; i < text.length; i++) {
      const unit = text.charCodeAt(i);
      if (unit > 127) return false;
      this.#bytes[this.#length++] = unit;
    }
    return true;
  }

  #makeRoom(size: number): void {
    const needed = this.#length + size;
    if (needed <= this.#bytes.length) return;
    const grown = new Uint8Array(Math.max(needed, this.#bytes.length * 2));
    grown.set(this.#bytes.subarray(0, this.#length));
    this.#bytes = grown;
  }
}
