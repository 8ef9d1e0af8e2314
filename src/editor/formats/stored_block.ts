import { type Attributes, copyAttributes } from '~/editor/core/attributes.ts';
import type { BlockPB, MetaPB } from '~proto/document_pb.ts';

/**
 * What a stored block carries, its text among it as `delta`. Anybody may have written it: null where the data or the
 * text can't be read whole.
 */
export function readStoredBlock(block: BlockPB, meta: MetaPB | undefined): Attributes | null {
  try {
    const stored: unknown = JSON.parse(block.data || '{}');
    if (!isRecord(stored)) return null;
    const attributes = copyAttributes(stored);
    if (attributes.delta == null) {
      const text = JSON.parse(storedTextOf(block, meta) ?? 'null');
      if (text !== null || block.ty === 'paragraph') attributes.delta = text ?? [];
    }
    const { delta } = attributes;
    return !Array.isArray(delta) || delta.every(isRun) ? attributes : null;
  } catch {
    return null;
  }
}

const isRecord = (json: unknown): json is Attributes =>
  typeof json === 'object' && json !== null && !Array.isArray(json);

/** A stretch of text, all that a stored one consists of. */
const isRun = (json: unknown): boolean =>
  isRecord(json) && typeof json.insert === 'string' && (json.attributes == null || isRecord(json.attributes));

/** The text that the store keeps beside a block's data, as it stands there. */
export function storedTextOf(
  { externalId, externalType }: BlockPB,
  meta: MetaPB | undefined,
): string | undefined {
  const text: unknown = externalId && externalType === 'text' ? meta?.textMap[externalId] : undefined;
  return typeof text === 'string' ? text : undefined;
}

/** An id may be a word such as "constructor", under which every object has something. */
export const isStoredBlock = (found: BlockPB | undefined): found is BlockPB => found?.$typeName !== undefined;
