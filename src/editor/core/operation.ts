import { type Attributes, copyAttributes, replacedAttributes, sameAttributes } from './attributes.ts';
import { Delta } from './delta.ts';
import type { Document } from './document.ts';
import { listFrom, recordFrom } from './json_shape.ts';
import { type Node, nodeFromJson } from './node.ts';
import { type Path, pathFromJson, pathParent } from './path.ts';

/** Puts nodes into the document. They are the live nodes: an undo takes out these very ones. */
type InsertOperation = {
  readonly op: 'insert';
  readonly path: Path;
  readonly nodes: readonly Node[];
};

/** Takes out the node at the path and the siblings behind it, as many as are listed. */
export type DeleteOperation = {
  readonly op: 'delete';
  readonly path: Path;
  readonly nodes: readonly Node[];
};

/** Lays `attributes` over those of a node; `oldAttributes` holds what that replaces, null where nothing was. */
export type UpdateOperation = {
  readonly op: 'update';
  readonly path: Path;
  readonly attributes: Attributes;
  readonly oldAttributes: Attributes;
  /** The edit behind a new "delta", when it is known. Without a "delta" it is made to the node's present text. */
  readonly textChange?: Delta;
};

export type Operation = InsertOperation | DeleteOperation | UpdateOperation;

/**
 * What an operation really did: its true path, nodes and old attributes, and where that was in the
 * tree. The parent is null only for an update of the root.
 */
export type AppliedOperation =
  (InsertOperation & Place) | (DeleteOperation & Place) | (UpdateOperation & Place & { readonly node: Node });

type Place = { readonly parent: Node | null; readonly previousSibling: Node | null };

/** Changes the document. Null when there was nothing to change: a missing target, or equal attributes. */
export function applyOperation(document: Document, operation: Operation): AppliedOperation | null {
  return operation.op === 'update' ? update(document, operation) : insertOrDelete(document, operation);
}

function insertOrDelete(
  document: Document,
  { op, path, nodes }: InsertOperation | DeleteOperation,
): AppliedOperation | null {
  const parent = path.length > 0 && nodes.length > 0 ? document.nodeAtPath(pathParent(path)) : null;
  if (!parent) return null;
  if (op === 'insert') {
    parent.insertAll(nodes, path.at(-1)!);
  } else {
    nodes = parent.removeChildren(path.at(-1)!, nodes.length);
    if (nodes.length === 0) return null;
  }
  const index = op === 'insert' ? nodes[0]!.index : path.at(-1)!;
  return {
    op,
    path: [...pathParent(path), index],
    nodes,
    parent,
    previousSibling: parent.childAt(index - 1),
  };
}

function update(document: Document, operation: UpdateOperation): AppliedOperation | null {
  const { op, path, textChange } = operation;
  const node = document.nodeAtPath(path);
  if (!node) return null;
  const isTextOpen = textChange && !Object.hasOwn(operation.attributes, 'delta');
  const delta = isTextOpen && node.delta?.changedBy(textChange).toJson();
  const attributes = delta ? { ...operation.attributes, delta } : operation.attributes;
  const oldAttributes = replacedAttributes(node.attributes, attributes);
  if (sameAttributes(attributes, oldAttributes)) return null;
  // A recorded edit counts only for the very text that it was made on.
  const known = delta || (textChange && oldAttributes.delta === operation.oldAttributes.delta);
  node.updateAttributes(attributes);
  const place = { node, parent: node.parent, previousSibling: node.previous };
  return { op, path, attributes, oldAttributes, ...(known && { textChange }), ...place };
}

/** The operation that takes this one back, right after it. */
export function invertOperation(operation: Operation): Operation {
  const { path } = operation;
  if (operation.op === 'insert') return { op: 'delete', path, nodes: operation.nodes };
  if (operation.op === 'delete') return { op: 'insert', path, nodes: operation.nodes };
  const { attributes, oldAttributes, textChange } = operation;
  const inverse = { op: 'update', path, attributes: oldAttributes, oldAttributes: attributes } as const;
  return textChange ? { ...inverse, textChange: textChange.invert(storedText(oldAttributes)) } : inverse;
}

/** The change from a node's old text to its new one; null when the update leaves the text alone. */
export function textChangeOf(operation: UpdateOperation): Delta | null {
  const { attributes, oldAttributes, textChange } = operation;
  if (!Array.isArray(attributes.delta) && !Array.isArray(oldAttributes.delta)) return null;
  const change = textChange ?? storedText(oldAttributes).diff(storedText(attributes));
  return change.operations.length > 0 ? change : null;
}

const storedText = ({ delta }: Attributes): Delta =>
  Array.isArray(delta) ? Delta.fromJson(delta).textOnly() : new Delta();

export function operationToJson(operation: Operation): Record<string, unknown> {
  const { op, path } = operation;
  if (op !== 'update') return { op, path, nodes: operation.nodes.map((node) => node.toJson()) };
  return { op, path, attributes: operation.attributes, oldAttributes: operation.oldAttributes };
}

/** Reads a stored operation. Throws a `TypeError` when it has the wrong shape. */
export function operationFromJson(json: unknown): Operation {
  const { op, path: storedPath, nodes, attributes, oldAttributes } = recordFrom(json, 'An operation');
  const path = pathFromJson(storedPath);
  if (op === 'insert' || op === 'delete') {
    return { op, path, nodes: listFrom(nodes, 'The nodes of an operation').map(nodeFromJson) };
  }
  if (op !== 'update') throw new TypeError(`There is no operation "${op}"`);
  return {
    op,
    path,
    attributes: copyAttributes(recordFrom(attributes, 'The attributes of an operation')),
    oldAttributes: copyAttributes(recordFrom(oldAttributes, 'The old attributes of an operation')),
  };
}
