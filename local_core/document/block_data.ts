import { Delta } from '~/editor/core/delta.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../engine/refusal.ts';

export interface BlockData {
  /** The JSON text of an object, as it was sent. */
  json: string;
  /** Whether it holds the block's text. */
  hasText: boolean;
}

/** Checks a block's data. A single block that can't be read would make the whole page unopenable. */
export function readBlockData(sent: string): BlockData {
  const json = sent || '{}';
  try {
    const data = JSON.parse(json);
    if (typeof data !== 'object' || data === null || Array.isArray(data)) throw new TypeError();
    const hasText = Array.isArray(data.delta);
    if (hasText) Delta.fromJson(data.delta);
    return { json, hasText };
  } catch {
    return refuse(ErrorCode.DocumentDataInvalid, "This change of the page can't be read. It was not saved.");
  }
}

/** The text that a block's data holds, as JSON; undefined when it holds none. */
export function textInData(json: string): string | undefined {
  if (!json.includes('"delta"')) return undefined;
  const { delta } = JSON.parse(json);
  return Array.isArray(delta) ? JSON.stringify(delta) : undefined;
}
