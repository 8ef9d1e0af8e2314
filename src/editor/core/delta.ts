import {
  type Attributes,
  attributeOf,
  composeAttributes,
  copyAttributes,
  isBlank,
  sameData,
} from './attributes.ts';
import { DeltaIterator } from './delta_iterator.ts';
import { boundaryAfter, boundaryBefore } from './graphemes.ts';
import { textDifference } from './text_difference.ts';
import {
  append,
  attributesOf,
  isDelete,
  isInsert,
  isRetain,
  lengthOf,
  makeInsert,
  makeRetain,
  type TextInsert,
  type TextOperation,
  textOperationFromJson,
} from './text_operation.ts';

/**
 * Rich text, or a change to it. Made of inserts alone it is a text; with retains and deletes it is a
 * change that leads from one text to another.
 *
 * A delta grows while it is built: `new Delta().retain(3).insert('x')`. Everything else answers with
 * a new one. The list of operations is replaced and never changed in place, so that it may be shared.
 */
export class Delta implements Iterable<TextOperation> {
  operations: readonly TextOperation[];

  constructor(operations: readonly TextOperation[] = []) {
    this.operations = operations;
  }

  [Symbol.iterator](): Iterator<TextOperation> {
    return this.operations[Symbol.iterator]();
  }

  add(operation: TextOperation): this {
    return this.addAll([operation]);
  }

  addAll(operations: Iterable<TextOperation>): this {
    const grown = [...this.operations];
    for (const operation of operations) append(grown, operation);
    this.operations = grown;
    return this;
  }

  insert(text: string, attributes?: Attributes | null): this {
    return this.add(makeInsert(text, attributes));
  }

  retain(length: number, attributes?: Attributes | null): this {
    return this.add(makeRetain(length, attributes));
  }

  delete(length: number): this {
    return this.add({ delete: length });
  }

  /** Drops a plain retain at the end: it changes nothing. */
  chop(): this {
    this.operations = withoutIdleEnd(this.operations);
    return this;
  }

  get length(): number {
    let length = 0;
    for (const operation of this.operations) length += lengthOf(operation);
    return length;
  }

  toPlainText(): string {
    let text = '';
    for (const operation of this.operations) if (isInsert(operation)) text += operation.insert;
    return text;
  }

  equals(other: Delta): boolean {
    return sameOperations(this.operations, other.operations);
  }

  /** Both, one behind the other, without joining anything. */
  concat(other: Delta): Delta {
    return new Delta([...this.operations, ...other.operations]);
  }

  /** What lies between two offsets; up to the end when `end` is left out. */
  slice(start: number, end = Number.POSITIVE_INFINITY): Delta {
    const iterator = new DeltaIterator(this.operations);
    const slice: TextOperation[] = [];
    for (let offset = 0; offset < end && iterator.hasNext; ) {
      const part = iterator.next((offset < start ? start : end) - offset);
      if (offset >= start) slice.push(part);
      offset += lengthOf(part);
    }
    return new Delta(slice);
  }

  /** The delta that does what this one and then the other does. */
  compose(other: Delta): Delta {
    const mine = new DeltaIterator(this.operations);
    const theirs = new DeltaIterator(other.operations);
    const composed: TextOperation[] = [];
    passUntouchedRuns(mine, theirs, composed);
    while (theirs.hasNext) {
      if (isInsert(theirs.peek)) {
        append(composed, theirs.next());
      } else if (isDelete(mine.peek)) {
        append(composed, mine.next());
      } else {
        const length = Math.min(mine.peekLength, theirs.peekLength);
        const before = mine.next(length);
        const change = theirs.next(length);
        if (isDelete(change)) {
          if (!isInsert(before)) append(composed, change);
        } else if (isInsert(before)) {
          append(
            composed,
            makeInsert(before.insert, composeAttributes(before.attributes, attributesOf(change))),
          );
        } else {
          append(
            composed,
            makeRetain(length, composeAttributes(attributesOf(before), attributesOf(change), true)),
          );
        }
      }
    }
    const untouched = mine.rest;
    if (untouched[0]) append(composed, untouched[0]);
    return new Delta(withoutIdleEnd(composed.concat(untouched.slice(1))));
  }

  /**
   * This text after a change. It is a text again, whatever the change holds: what reaches beyond the
   * end is left out.
   */
  changedBy(change: Delta): Delta {
    return this.compose(change).textOnly();
  }

  /** The inserts alone. A stored text holds nothing else. */
  textOnly(): Delta {
    return this.operations.every(isInsert) ? this : new Delta().addAll(this.operations.filter(isInsert));
  }

  /** The change that takes this one back, on the text that it was made for. */
  invert(text: Delta): Delta {
    const before = new DeltaIterator(text.operations);
    const inverted: TextOperation[] = [];
    for (const operation of this.operations) {
      if (isInsert(operation)) {
        append(inverted, { delete: operation.insert.length });
        continue;
      }
      for (let left = lengthOf(operation); left > 0 && before.hasNext; ) {
        const part = before.next(left);
        left -= lengthOf(part);
        if (isDelete(operation)) append(inverted, part);
        else append(inverted, makeRetain(lengthOf(part), undone(operation.attributes, attributesOf(part))));
      }
    }
    return new Delta(withoutIdleEnd(inverted));
  }

  /**
   * The other change as it must read once this one has been made first, when both were made for the
   * same text. With `thisFirst`, inserts of this one stay in front of inserts at the same place, and
   * its formatting holds against the other's.
   */
  transform(other: Delta, thisFirst = false): Delta {
    const mine = new DeltaIterator(insertsBeforeDeletes(this.operations));
    const theirs = new DeltaIterator(insertsBeforeDeletes(other.operations));
    const transformed: TextOperation[] = [];
    while (theirs.hasNext) {
      if (isDelete(mine.peek) && isInsert(theirs.peek)) {
        append(transformed, theirs.next());
      } else if (isInsert(mine.peek) && (thisFirst || !isInsert(theirs.peek))) {
        append(transformed, { retain: lengthOf(mine.next()) });
      } else if (isInsert(theirs.peek)) {
        append(transformed, theirs.next());
      } else {
        const length = Math.min(mine.peekLength, theirs.peekLength);
        const first = mine.next(length);
        const second = theirs.next(length);
        if (isDelete(first)) continue;
        if (isDelete(second)) append(transformed, second);
        else
          append(
            transformed,
            makeRetain(length, standing(attributesOf(first), attributesOf(second), thisFirst)),
          );
      }
    }
    return new Delta(withoutIdleEnd(transformed));
  }

  /** The change that turns this text into the other one. It cuts no character in half. */
  diff(other: Delta): Delta {
    if (this.equals(other)) return new Delta();
    for (const text of [this, other]) {
      if (!text.operations.every(isInsert)) throw new Error(`diff() called ${text}`);
    }
    const mine = new DeltaIterator(this.operations);
    const theirs = new DeltaIterator(other.operations);
    const difference: TextOperation[] = [];
    for (const { kind, length } of textDifference(this.toPlainText(), other.toPlainText())) {
      for (let left = length; left > 0; ) {
        if (kind === 'insert') {
          const added = theirs.next(left);
          append(difference, added);
          left -= lengthOf(added);
        } else if (kind === 'delete') {
          const removed = lengthOf(mine.next(left));
          append(difference, { delete: removed });
          left -= removed;
        } else {
          const shared = Math.min(mine.peekLength, theirs.peekLength, left);
          const before = mine.next(shared);
          const after = theirs.next(shared);
          if (sameData(attributesOf(before) ?? {}, attributesOf(after) ?? {})) {
            append(difference, { retain: shared });
          } else {
            append(difference, after);
            append(difference, { delete: shared });
          }
          left -= shared;
        }
      }
    }
    return new Delta(withoutIdleEnd(difference));
  }

  /** The start of the character (as a reader sees it) before the offset; -1 at the start of the text. */
  prevRunePosition(offset: number): number {
    return offset <= 0 ? -1 : boundaryBefore(this.toPlainText(), offset);
  }

  /** The end of the character (as a reader sees it) at the offset. */
  nextRunePosition(offset: number): number {
    return boundaryAfter(this.toPlainText(), offset);
  }

  /** Whether each run of text has attributes that pass the test; true for an empty text. */
  everyInsertAttributes(test: (attributes: Attributes) => boolean): boolean {
    return this.operations.every(
      (operation) => !isInsert(operation) || (!isBlank(operation.attributes) && test(operation.attributes!)),
    );
  }

  toJson(): readonly TextOperation[] {
    return this.operations;
  }

  toJSON(): readonly TextOperation[] {
    return this.operations;
  }

  toString(): string {
    return JSON.stringify(this.operations);
  }

  /** Reads a list of stored operations. What isn't one is skipped. */
  static fromJson(json: readonly unknown[]): Delta {
    const operations: TextOperation[] = [];
    for (const item of json) {
      const operation = textOperationFromJson(item);
      if (operation && lengthOf(operation) > 0) operations.push(operation);
    }
    return new Delta(operations);
  }
}

/**
 * Most changes begin with a long plain retain. The whole runs of text that it covers pass as they
 * are, so that typing into a long text costs no more than into a short one.
 */
function passUntouchedRuns(mine: DeltaIterator, theirs: DeltaIterator, composed: TextOperation[]): void {
  const first = theirs.peek;
  if (!isRetain(first) || !isBlank(first.attributes)) return;
  let left = first.retain;
  while (isInsert(mine.peek) && mine.peekLength <= left) {
    left -= mine.peekLength;
    composed.push(mine.next());
  }
  if (left < first.retain) theirs.next(first.retain - left);
}

function withoutIdleEnd(operations: readonly TextOperation[]): readonly TextOperation[] {
  const last = operations.at(-1);
  return isRetain(last) && isBlank(last.attributes) ? operations.slice(0, -1) : operations;
}

/** A formatted insert may stand behind a delete; side by side both mean the same place. */
function insertsBeforeDeletes(operations: readonly TextOperation[]): readonly TextOperation[] {
  const ordered: TextOperation[] = [];
  for (const operation of operations) {
    let place = ordered.length;
    if (isInsert(operation)) while (isDelete(ordered[place - 1])) place--;
    ordered.splice(place, 0, operation);
  }
  return ordered;
}

/** The formatting that takes a retain's back on a run that looked like `before`. */
function undone(change: Attributes | undefined, before: Attributes | undefined): Attributes | undefined {
  if (!change) return undefined;
  const inverse = copyAttributes();
  for (const key of Object.keys(change)) {
    const old = attributeOf(before, key);
    if (!sameData(old, change[key] ?? null)) inverse[key] = old;
  }
  return inverse;
}

/** What remains of the second formatting when the first has been made. */
function standing(
  first: Attributes | undefined,
  second: Attributes | undefined,
  firstHolds: boolean,
): Attributes | undefined {
  if (!first || !second || !firstHolds) return second;
  const remaining = copyAttributes();
  for (const key of Object.keys(second)) if (!Object.hasOwn(first, key)) remaining[key] = second[key];
  return remaining;
}

function sameOperations(a: readonly TextOperation[], b: readonly TextOperation[]): boolean {
  return (
    a === b ||
    (a.length === b.length &&
      a.every((operation, index) => {
        const other = b[index]!;
        return (
          isInsert(operation) === isInsert(other) &&
          isRetain(operation) === isRetain(other) &&
          (isInsert(operation)
            ? operation.insert === (other as TextInsert).insert
            : lengthOf(operation) === lengthOf(other)) &&
          sameData(attributesOf(operation) ?? {}, attributesOf(other) ?? {})
        );
      }))
  );
}
