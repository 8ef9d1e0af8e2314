import { useCallback } from 'react';
import { useLoading } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { blockTypes } from '~/document/blocks/block_types.ts';
import { textObjects } from '~/document/mentions/text_objects.ts';
import { documentFromData } from '~/document/session/document_from_data.ts';
import { BlockTypes } from '~/editor/core/block_types.ts';
import { findNode } from '~/editor/core/find_node.ts';
import type { Node } from '~/editor/core/node.ts';
import { placeOf } from '~/notifications/reminder.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';

/** What a reminder is about: a block of a document, or a table's row by its name. */
interface Reminded {
  readonly text: string;
  readonly block?: Node;
  /** The name of the row in whose notes the block stands. */
  readonly row?: string | undefined;
}

/** Undefined until it has been read, and when it can't be: the reminder's own message then stands there. */
export function useReminded(reminder: ReminderPB, isNear: boolean): Reminded | undefined {
  const { objectId, meta } = reminder;
  const { block_id: blockId, row_id: rowId } = meta;
  const placeId = placeOf(reminder);
  const load = useCallback(async () => {
    if (!isNear) return undefined;
    // For its name: nobody may have seen the page yet.
    void services.get(viewCacheKey).load(placeId);
    const row = rowId ? readRowName(placeId, rowId) : undefined;
    if (!blockId) return row;
    const block = await readBlock(objectId, blockId);
    return block && { ...block, row: (await row)?.text };
  }, [isNear, objectId, placeId, blockId, rowId]);
  return useLoading(load)[0];
}

const types = new BlockTypes(blockTypes, textObjects);

async function readBlock(documentId: string, blockId: string): Promise<Reminded | undefined> {
  const answer = await send('GetDocumentData', { documentId });
  if (answer.kind === 'failure') return undefined;
  try {
    const block = findNode(documentFromData(answer.value).root, blockId);
    if (!block || block.delta?.length === 0) return undefined;
    return { text: block.delta ? types.inWords(block.delta).toPlainText() : '', block };
  } catch {
    return undefined;
  }
}

async function readRowName(viewId: string, rowId: string): Promise<Reminded | undefined> {
  const field = await send('GetPrimaryField', { value: viewId });
  if (field.kind === 'failure') return undefined;
  const cell = await send('GetCell', { viewId, rowId, fieldId: field.value.id });
  return cell.kind === 'success' ? { text: new TextDecoder().decode(cell.value.data) } : undefined;
}
