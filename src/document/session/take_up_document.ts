import { send } from '~/bridge/dispatch.ts';
import { mayWorkLater } from '~/bridge/unsaved/take_up_text.ts';
import {
  type Attributes,
  composeAttributes,
  copyAttributes,
  invertAttributes,
  sameAttributes,
} from '~/editor/core/attributes.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import type { Operation } from '~/editor/core/operation.ts';
import { Transaction } from '~/editor/core/transaction.ts';
import { documentFromData } from './document_from_data.ts';
import { DocumentSession } from './document_session.ts';
import type { UnsavedBlock, UnsavedDocument } from './unsaved_document.ts';

/** Stores the changes that an earlier page couldn't store any more. False when that may work later. */
export async function takeUpDocument({ documentId, blocks }: UnsavedDocument): Promise<boolean> {
  const stored = await send('GetDocumentData', { documentId });
  if (stored.kind === 'failure') return !mayWorkLater(stored.failure.code);
  const session = new DocumentSession(documentId, new EditorState(documentFromData(stored.value)));
  takeUpBlocks(session.editorState, blocks);
  const isStored = await session.saveQueue.settled();
  session.saveQueue.drop();
  session.dispose();
  return isStored;
}

/**
 * Brings the blocks to where the earlier page had them. A block that somebody else has changed since stays as it is,
 * and what was typed in it comes right behind it: no word is lost on either side.
 */
function takeUpBlocks(state: EditorState, blocks: readonly UnsavedBlock[]): void {
  const { root } = state.document;
  const nodes = new Map([...nodesBetween(root)].map((node) => [node.id, node]));
  const apply = (operation: Operation) => {
    const step = new Transaction(state.document);
    step.add(operation);
    state.apply(step, { recordUndo: false, updateSelection: false });
  };
  /** Behind `previous`: null for the first place, undefined for the last. */
  const put = (node: Node, parent: Node, previous: Node | null | undefined) => {
    const behind = previous?.parent === parent ? previous.index + 1 : parent.children.length;
    apply({ op: 'insert', path: [...parent.path, previous === null ? 0 : behind], nodes: [node] });
  };

  const changedElsewhere = new Set<string>();
  for (const { id, attributes, from } of blocks) {
    const node = nodes.get(id);
    const isKnown = [...from, attributes].some((known) => known && isSame(known, node?.attributes));
    if (node && !isKnown) changedElsewhere.add(id);
  }

  for (const { id, type, attributes: wanted, place } of blocks) {
    if (!wanted) continue;
    const attributes = copyAttributes(wanted);
    const node = nodes.get(id);
    if (node && changedElsewhere.has(id)) {
      const typed = new Node({ type, attributes });
      if (!textOf(node).includes(textOf(typed))) put(typed, node.parent ?? root, node);
      continue;
    }
    if (node && !isSame(node.attributes, attributes)) {
      const changes = invertAttributes(attributes, node.attributes);
      apply({ op: 'update', path: node.path, attributes: changes, oldAttributes: {} });
    }
    // A block that is there is also in its place: the editor moves blocks as copies with ids of their own.
    if (node) continue;
    const made = new Node({ id, type, attributes });
    // Somebody has deleted it, and nothing is lost with it.
    if (!place && textOf(made) === '') continue;
    const previous = place && (place.previousId === undefined ? null : nodes.get(place.previousId));
    put(made, nodes.get(place?.parentId ?? '') ?? root, previous);
    nodes.set(id, made);
  }

  const gone = new Set(blocks.filter(({ attributes }) => !attributes).map(({ id }) => id));
  const mayGo = (node: Node): boolean =>
    gone.has(node.id) && !changedElsewhere.has(node.id) && node.children.every(mayGo);
  for (const id of gone) {
    const node = nodes.get(id);
    if (node?.parent && node.root === root && mayGo(node)) {
      apply({ op: 'delete', path: node.path, nodes: [node] });
    }
  }
}

/** Whether they say the same; a null says nothing. */
const isSame = (a: Attributes, b: Attributes | undefined): boolean =>
  b !== undefined && sameAttributes(composeAttributes(a, null), composeAttributes(b, null));

const textOf = (node: Node): string => node.delta?.toPlainText() ?? '';
