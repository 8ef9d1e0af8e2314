interface BlockData {
  /** As it was sent, even where nobody can read it. */
  json: string;
  /** Whether it holds the block's text. */
  hasText: boolean;
}

export function readBlockData(sent: string): BlockData {
  const json = sent || '{}';
  return { json, hasText: deltaIn(json) !== null };
}

/** The text that a block's data holds, as JSON; undefined when it holds none. */
export function textInData(json: string): string | undefined {
  const delta = deltaIn(json);
  return delta ? JSON.stringify(delta) : undefined;
}

/** The operations of the text that a block's data holds; null when it holds none. */
export function deltaIn(json: string): readonly unknown[] | null {
  if (!json.includes('"delta"')) return null;
  try {
    const { delta } = JSON.parse(json);
    return Array.isArray(delta) ? delta : null;
  } catch {
    return null;
  }
}
