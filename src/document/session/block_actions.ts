import type { MessageInitShape } from '@bufbuild/protobuf';
import type { RequestOf } from '~/bridge/protocol/events.ts';
import type { Node } from '~/editor/core/node.ts';
import { generateNodeId } from '~/editor/core/node_id.ts';
import { type AppliedOperation, textChangeOf } from '~/editor/core/operation.ts';
import { type BlockActionPBSchema, BlockActionTypePB } from '~proto/document_pb.ts';

export type BlockAction = MessageInitShape<typeof BlockActionPBSchema>;

/** A text that must reach the core before the blocks that name it. */
export type TextRequest = {
  readonly event: 'CreateText' | 'ApplyTextDeltaEvent';
  readonly payload: Omit<RequestOf<'CreateText'>, 'documentId'> & { textId: string; delta: string };
};

/** What one edit changes in the store. */
export type BlockChanges = { readonly texts: TextRequest[]; readonly actions: BlockAction[] };

export const noChanges = (): BlockChanges => ({ texts: [], actions: [] });

/** The id under which the core keeps a node's text. Every node has its own; a copy starts without one. */
export function keepTextId(node: Node, textId: string): void {
  node.externalData = textId;
}

/**
 * Adds what an operation changes. It reads the tree, so it must be called at the very moment when the
 * operation has been applied, before the next one changes the tree again.
 */
export function addChangesOf(operation: AppliedOperation, changes: BlockChanges): void {
  switch (operation.op) {
    case 'insert': {
      let previous = operation.previousSibling;
      for (const node of operation.nodes) {
        addInsert(node, operation.parent!, previous, changes);
        previous = node;
      }
      break;
    }
    case 'delete':
      for (const node of operation.nodes) {
        const parentId = operation.parent!.id;
        const block = { id: node.id, ty: node.type, data: '{}', parentId };
        changes.actions.push({ action: BlockActionTypePB.Delete, payload: { block, parentId } });
      }
      break;
    case 'update': {
      const { node } = operation;
      const parentId = operation.parent?.id ?? node.id;
      const block = { id: node.id, ty: node.type, data: dataOf(node), parentId };
      changes.actions.push({ action: BlockActionTypePB.Update, payload: { block, parentId } });
      addTextChange(operation, changes);
      break;
    }
  }
}

/** A block comes before its children, and each child behind the one before it. */
function addInsert(node: Node, parent: Node, previous: Node | null, changes: BlockChanges): void {
  const textId = node.delta ? createText(node, changes) : undefined;
  const block = {
    id: node.id,
    ty: node.type,
    data: dataOf(node),
    parentId: parent.id,
    childrenId: generateNodeId(),
  };
  const payload = { block, prevId: previous?.id ?? '', parentId: parent.id, textId };
  changes.actions.push({ action: BlockActionTypePB.Insert, payload });
  let before: Node | null = null;
  for (const child of node.children) {
    addInsert(child, node, before, changes);
    before = child;
  }
}

function addTextChange(operation: AppliedOperation & { op: 'update' }, changes: BlockChanges): void {
  const { node } = operation;
  const change = textChangeOf(operation);
  if (!change || !node.delta) return;
  const textId = node.externalData;
  if (typeof textId !== 'string') createText(node, changes);
  else {
    const delta = JSON.stringify(change.toJson());
    changes.texts.push({ event: 'ApplyTextDeltaEvent', payload: { textId, delta } });
  }
}

function createText(node: Node, changes: BlockChanges): string {
  const textId = generateNodeId();
  keepTextId(node, textId);
  const delta = JSON.stringify(node.delta?.toJson() ?? []);
  changes.texts.push({ event: 'CreateText', payload: { textId, delta } });
  return textId;
}

const dataOf = (node: Node): string => JSON.stringify(node.attributes);
