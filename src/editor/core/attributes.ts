/**
 * What a block or a run of text carries beside its text: free keys with JSON-like values. A map is
 * never changed in place. In a change, null asks for the key to be removed; no map and an empty one
 * mean the same.
 */
export type Attributes = { readonly [key: string]: unknown };

/**
 * A map without prototype: its keys may come from outside, so `__proto__` and `constructor` must be
 * plain data in it.
 */
export function copyAttributes(source?: Attributes | null): Record<string, unknown> {
  const copy: Record<string, unknown> = Object.create(null);
  if (source) for (const key of Object.keys(source)) copy[key] = source[key] ?? null;
  return copy;
}

/** The value under the key; null when there is none. */
export function attributeOf(attributes: Attributes | null | undefined, key: string): unknown {
  return attributes && Object.hasOwn(attributes, key) ? (attributes[key] ?? null) : null;
}

/** The same as a text, which is empty for a list or a record: `String` throws for some of these. */
export function textUnder(attributes: Attributes | null | undefined, key: string): string {
  const value = attributeOf(attributes, key);
  return typeof value === 'object' ? '' : String(value);
}

export function isBlank(attributes: Attributes | null | undefined): boolean {
  if (attributes) for (const _ of Object.keys(attributes)) return false;
  return true;
}

/** `a` with `b` written over it. Nulls are dropped, unless the result is itself a change (`keepNulls`). */
export function composeAttributes(
  a: Attributes | null | undefined,
  b: Attributes | null | undefined,
  keepNulls = false,
): Attributes | undefined {
  const composed = copyAttributes(a);
  if (b) for (const key of Object.keys(b)) composed[key] = b[key];
  if (!keepNulls) {
    for (const key of Object.keys(composed)) if (composed[key] == null) delete composed[key];
  }
  return isBlank(composed) ? undefined : composed;
}

/** The map that leads from `to` back to `from`: what differs, and null for what `from` doesn't have. */
export function invertAttributes(from?: Attributes | null, to?: Attributes | null): Attributes {
  const inverted = copyAttributes();
  if (from) {
    for (const key of Object.keys(from)) {
      if (!sameData(attributeOf(from, key), attributeOf(to, key))) inverted[key] = from[key];
    }
  }
  if (to) {
    for (const key of Object.keys(to)) {
      if (to[key] != null && !(from && Object.hasOwn(from, key))) inverted[key] = null;
    }
  }
  return inverted;
}

/** The values that `changes` replaces in `current`, null for those it adds: nothing but its own keys. */
export function replacedAttributes(current: Attributes, changes: Attributes): Attributes {
  const replaced = copyAttributes();
  for (const key of Object.keys(changes)) replaced[key] = attributeOf(current, key);
  return replaced;
}

export function sameAttributes(a?: Attributes | null, b?: Attributes | null): boolean {
  return a === b || sameRecord(a ?? {}, b ?? {});
}

/** Whether two JSON-like values say the same, wherever they come from. */
export function sameData(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false;
  if (Array.isArray(a)) {
    return Array.isArray(b) && a.length === b.length && a.every((item, index) => sameData(item, b[index]));
  }
  return !Array.isArray(b) && sameRecord(a as Attributes, b as Attributes);
}

function sameRecord(a: Attributes, b: Attributes): boolean {
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && sameData(a[key], b[key]))
  );
}
