import { type Attributes, copyAttributes, isBlank, sameAttributes } from './attributes.ts';
import { standsForObject } from './text_object.ts';

/**
 * The three kinds of text operation, in the very form in which they are stored. They are never
 * changed in place. All lengths count UTF-16 code units.
 */
export type TextInsert = { readonly insert: string; readonly attributes?: Attributes };
type TextRetain = { readonly retain: number; readonly attributes?: Attributes };
type TextDelete = { readonly delete: number };
export type TextOperation = TextInsert | TextRetain | TextDelete;

export const isInsert = (operation: TextOperation | undefined): operation is TextInsert =>
  operation !== undefined && 'insert' in operation;
export const isRetain = (operation: TextOperation | undefined): operation is TextRetain =>
  operation !== undefined && 'retain' in operation;
export const isDelete = (operation: TextOperation | undefined): operation is TextDelete =>
  operation !== undefined && 'delete' in operation;

export const attributesOf = (operation: TextOperation): Attributes | undefined =>
  'delete' in operation ? undefined : operation.attributes;

export function lengthOf(operation: TextOperation): number {
  if ('insert' in operation) return operation.insert.length;
  return 'retain' in operation ? operation.retain : operation.delete;
}

export const makeInsert = (insert: string, attributes?: Attributes | null): TextInsert =>
  isBlank(attributes) ? { insert } : { insert, attributes: attributes! };
export const makeRetain = (retain: number, attributes?: Attributes | null): TextRetain =>
  isBlank(attributes) ? { retain } : { retain, attributes: attributes! };

/** The part of an operation from `start` on, `length` long. */
export function partOf(operation: TextOperation, start: number, length: number): TextOperation {
  if (start === 0 && length === lengthOf(operation)) return operation;
  if ('insert' in operation) {
    return makeInsert(operation.insert.slice(start, start + length), operation.attributes);
  }
  return 'retain' in operation ? makeRetain(length, operation.attributes) : { delete: length };
}

/**
 * Puts an operation behind the others, joined with its neighbour where they are of one kind. A plain
 * insert goes in front of a delete, so that a replacement always reads the same.
 */
export function append(operations: TextOperation[], operation: TextOperation): void {
  if (lengthOf(operation) === 0) return;
  const end = operations.length - 1;
  const last = operations[end];
  if (isDelete(last) && isDelete(operation)) {
    operations[end] = { delete: last.delete + operation.delete };
  } else if (isDelete(last) && isInsert(operation) && isBlank(operation.attributes)) {
    operations.pop();
    append(operations, operation);
    operations.push(last);
  } else if (isInsert(last) && isInsert(operation) && readAsOne(last, operation)) {
    operations[end] = makeInsert(last.insert + operation.insert, last.attributes);
  } else if (isRetain(last) && isRetain(operation) && sameAttributes(last.attributes, operation.attributes)) {
    operations[end] = makeRetain(last.retain + operation.retain, last.attributes);
  } else {
    operations.push(operation);
  }
}

/** Runs of equal looks read as one. Two equal mentions side by side stay two. */
const readAsOne = (a: TextInsert, b: TextInsert): boolean =>
  sameAttributes(a.attributes, b.attributes) && !standsForObject(a.attributes);

/** Reads one stored operation; null for whatever isn't one. */
export function textOperationFromJson(json: unknown): TextOperation | null {
  if (typeof json !== 'object' || json === null || Array.isArray(json)) return null;
  const stored = json as Record<string, unknown>;
  if (typeof stored.insert === 'string') return makeInsert(stored.insert, readAttributes(stored.attributes));
  if (isLength(stored.retain)) return makeRetain(stored.retain, readAttributes(stored.attributes));
  if (isLength(stored.delete)) return { delete: stored.delete };
  return null;
}

const isLength = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= 0;

function readAttributes(json: unknown): Attributes | undefined {
  if (json === undefined || json === null) return undefined;
  if (typeof json !== 'object' || Array.isArray(json)) {
    throw new TypeError('The attributes of a text operation must be a map');
  }
  return copyAttributes(json as Attributes);
}
