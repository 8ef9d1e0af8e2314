/** The value as a record, or a `TypeError` that says what should have been one. */
export function recordFrom(json: unknown, what: string): Record<string, unknown> {
  if (typeof json !== 'object' || json === null || Array.isArray(json)) {
    throw new TypeError(`${what} must be a map`);
  }
  return json as Record<string, unknown>;
}

/** The value as a list (an empty one when it is left out), or a `TypeError` that says what should have been one. */
export function listFrom(json: unknown, what: string): readonly unknown[] {
  if (json === undefined) return [];
  if (!Array.isArray(json)) throw new TypeError(`${what} must be a list`);
  return json;
}
