import type { MessageInitShape } from '@bufbuild/protobuf';
import { type Attributes, composeAttributes } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { generateNodeId } from '~/editor/core/node_id.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { type AppliedOperation, textChangeOf } from '~/editor/core/operation.ts';
import {
  type BlockActionPayloadPBSchema,
  BlockActionTypePB,
  type BlockPBSchema,
} from '~proto/document_pb.ts';
import { isMaker, showsTable } from './shown_tables.ts';
import { type StoredBlock, storedUnreadable } from './unreadable_block.ts';

export type BlockAction = {
  readonly action: BlockActionTypePB;
  readonly payload: Omit<MessageInitShape<typeof BlockActionPayloadPBSchema>, '$typeName' | 'block'> & {
    readonly block: Omit<MessageInitShape<typeof BlockPBSchema>, '$typeName'> & { readonly id: string };
  };
};

/** A text that must reach the core before the blocks that name it. */
type TextChange = {
  readonly event: 'CreateText' | 'ApplyTextDeltaEvent';
  readonly textId: string;
  /** A text that nobody can read is sent as it was stored. */
  delta: Delta | string;
};

/** What one edit changes in the store, or several that follow each other. */
export type BlockChanges = {
  readonly texts: TextChange[];
  readonly actions: BlockAction[];
  /** The blocks that they concern, as they were before, by their ids. */
  readonly before: Map<string, BlockBefore>;
  /** New blocks that show tables. */
  readonly tables: Node[];
};

type BlockBefore = {
  readonly node: Node;
  /** Null for a block that wasn't there. */
  readonly attributes: Attributes | null;
  /** It has come to its place by the changes. */
  isPlaced: boolean;
};

export const noChanges = (): BlockChanges => ({ texts: [], actions: [], before: new Map(), tables: [] });

/** The id under which the core keeps a node's text. Every node has its own; a copy starts without one. */
export function keepTextId(node: Node, textId: string): void {
  node.externalData = textId;
}

/**
 * Adds what an operation changes. It reads the tree, so it must be called at the very moment when the
 * operation has been applied, before the next one changes the tree again.
 */
export function addChangesOf(operation: AppliedOperation, changes: BlockChanges, isUndo = false): void {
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
        for (const gone of nodesBetween(node)) {
          noteBefore(changes, gone, () => gone.attributes);
          // A block within the deleted one that shows a table gets a deletion of its own, which takes the table along.
          if (isUndo && gone !== node && showsTable(gone)) addDelete(gone, gone.parent!, changes, true);
        }
        addDelete(node, operation.parent!, changes, isUndo && showsTable(node));
      }
      break;
    case 'update': {
      const { node } = operation;
      const { ty, data } = storedFormOf(node);
      noteBefore(changes, node, () => composeAttributes(node.attributes, operation.oldAttributes) ?? {});
      const parentId = operation.parent?.id ?? node.id;
      const block = { id: node.id, ty, data, parentId };
      changes.actions.push({ action: BlockActionTypePB.Update, payload: { block, parentId } });
      addTextChange(operation, changes);
      break;
    }
  }
}

function addDelete(
  { id, type }: Node,
  { id: parentId }: Node,
  changes: BlockChanges,
  withTable: boolean,
): void {
  const block = { id, ty: type, data: '{}', parentId };
  const payload = { block, parentId, ...(withTable && { withTable }) };
  changes.actions.push({ action: BlockActionTypePB.Delete, payload });
}

/**
 * The actions as they leave. While they waited, the core may have given a block another table than it came with, or
 * one of its own.
 */
export function actionsToSend({ actions, before }: BlockChanges): BlockAction[] {
  return actions.map(({ action, payload }) => {
    const { block, withTable, ...others } = payload;
    const node = before.get(block.id)!.node;
    if (!showsTable(node)) return { action, payload };
    if (action === BlockActionTypePB.Delete) {
      return { action, payload: { block, ...others, withTable: withTable === true && isMaker(node) } };
    }
    return { action, payload: { ...others, block: { ...block, data: storedFormOf(node).data } } };
  });
}

/** Joins later changes to those that still wait. Ten typed letters are then as quickly stored as one. */
export function joinChanges({ texts, actions, before, tables }: BlockChanges, later: BlockChanges): void {
  tables.push(...later.tables);
  for (const [id, block] of later.before) {
    const known = before.get(id);
    if (known) known.isPlaced ||= block.isPlaced;
    else before.set(id, block);
  }
  for (const text of later.texts) {
    const known = texts.findLast(({ textId }) => textId === text.textId);
    const isChange = text.event === 'ApplyTextDeltaEvent';
    if (isChange && known?.delta instanceof Delta && text.delta instanceof Delta) {
      known.delta = known.delta.compose(text.delta);
    } else texts.push(text);
  }
  for (const action of later.actions) {
    if (replaces(action, actions.at(-1))) actions.pop();
    actions.push(action);
  }
}

/** An update holds the whole block, so nobody needs the one right before it. */
function replaces({ action, payload }: BlockAction, before: BlockAction | undefined): boolean {
  const { Update } = BlockActionTypePB;
  if (action !== Update || before?.action !== Update) return false;
  return payload.block.id === before.payload.block.id;
}

/** The blocks that were in the document before the changes, and no longer are. */
export function blocksGoneIn({ before }: BlockChanges, { document }: EditorState): Node[] {
  const gone = [...before.values()].filter(
    ({ node, attributes }) => attributes && node.root !== document.root,
  );
  return gone.map(({ node }) => node);
}

function noteBefore({ before }: BlockChanges, node: Node, attributes: () => Attributes | null): BlockBefore {
  let known = before.get(node.id);
  if (!known) before.set(node.id, (known = { node, attributes: attributes(), isPlaced: false }));
  return known;
}

/** A block comes before its children, and each child behind the one before it. */
function addInsert(node: Node, parent: Node, previous: Node | null, changes: BlockChanges): void {
  noteBefore(changes, node, () => null).isPlaced = true;
  const { ty, data, text = node.delta } = storedFormOf(node);
  const textId = text === null ? undefined : createText(node, text, changes);
  const block = {
    id: node.id,
    ty,
    data,
    parentId: parent.id,
    childrenId: generateNodeId(),
  };
  if (showsTable(node)) changes.tables.push(node);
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
  if (typeof textId !== 'string') createText(node, node.delta, changes);
  else changes.texts.push({ event: 'ApplyTextDeltaEvent', textId, delta: change });
}

function createText(node: Node, delta: Delta | string, changes: BlockChanges): string {
  const textId = generateNodeId();
  keepTextId(node, textId);
  changes.texts.push({ event: 'CreateText', textId, delta });
  return textId;
}

const storedFormOf = (node: Node): StoredBlock =>
  storedUnreadable(node) ?? { ty: node.type, data: JSON.stringify(node.attributes) };
