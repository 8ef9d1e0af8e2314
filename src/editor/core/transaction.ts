import {
  type Attributes,
  attributeOf,
  composeAttributes,
  copyAttributes,
  replacedAttributes,
  sameAttributes,
} from './attributes.ts';
import { Delta } from './delta.ts';
import type { Document } from './document.ts';
import { listFrom, recordFrom } from './json_shape.ts';
import type { Node } from './node.ts';
import { type Operation, operationFromJson, operationToJson, type UpdateOperation } from './operation.ts';
import { mapOperation, mapPath } from './operation_mapping.ts';
import { type Path, pathEquals, pathParent } from './path.ts';
import { caretAt, type Position, type Selection, selectionFromJson } from './selection.ts';
import { standsForObject } from './text_object.ts';
import { isInsert } from './text_operation.ts';

/** The looks that typed text takes over from the character before it. An app may add its own. */
export const inheritedTextAttributes = new Set([
  'bold',
  'italic',
  'underline',
  'strikethrough',
  'font_color',
  'bg_color',
]);

/**
 * One action of the user: operations, and the selection before and after them.
 *
 * While it is built, the document stays as it is, and everything is said in terms of that document:
 * a second insert at [3] goes there whatever the first one did. Offsets in a text count the edits
 * that this transaction has already made to it.
 */
export class Transaction {
  readonly document: Document;
  readonly beforeSelection: Selection | null;
  /** Handed to the editor state together with the selection after. */
  selectionExtraInfo: Attributes | null = null;
  /** Whether it undoes an earlier one. */
  isUndo = false;
  /** Whether it undoes or repeats an earlier one. */
  isReplay = false;

  readonly #operations: Operation[] = [];
  /** Those that move other nodes. Updates don't, and there may be thousands of them. */
  readonly #moves: Operation[] = [];
  #afterSelection: Selection | null = null;
  /** Whether `#afterSelection` is said in terms of the document before the transaction. */
  #selectionMoves = false;
  /** The attributes that this transaction has given to nodes so far. */
  readonly #attributes = new Map<Node, Attributes>();
  /** Where in the list the one operation stands that holds a node's text edits. */
  readonly #textEdits = new Map<Node, { index: number; text: Delta; change: Delta }>();

  constructor(document: Document, beforeSelection: Selection | null = null) {
    this.document = document;
    this.beforeSelection = beforeSelection;
  }

  get operations(): readonly Operation[] {
    return this.#operations;
  }

  /** The selection once the transaction is applied. Set it in terms of the document after it. */
  get afterSelection(): Selection | null {
    if (!this.#selectionMoves || !this.#afterSelection) return this.#afterSelection;
    const { start, end } = this.#afterSelection;
    return { start: this.#moved(start), end: this.#moved(end) };
  }

  set afterSelection(selection: Selection | null) {
    this.#afterSelection = selection;
    this.#selectionMoves = false;
  }

  /**
   * Takes in an operation. Its path moves along with the operations before it, unless `transform` is
   * off; on a node that they delete it is dropped.
   */
  add(operation: Operation, transform = true): void {
    let mapped = [operation];
    if (transform) {
      for (const earlier of this.#moves) mapped = mapped.flatMap((one) => mapOperation(one, earlier));
    }
    this.#operations.push(...mapped);
    this.#moves.push(...mapped.filter(({ op }) => op !== 'update'));
    if (operation.op === 'update' && transform) this.#remember(operation);
  }

  insertNode(path: Path, node: Node): void {
    this.insertNodes(path, [node]);
  }

  /** Inserts copies: the given nodes themselves never enter the document. */
  insertNodes(path: Path, nodes: readonly Node[]): void {
    if (nodes.length > 0) this.add({ op: 'insert', path, nodes: nodes.map((node) => node.copyWith()) });
  }

  /** Lays the changes over the node's attributes; a null removes its key. */
  updateNode(node: Node, changes: Attributes): void {
    this.#update(node, copyAttributes(changes));
  }

  /** Deletes the node. The selection stays with its text, unless it begins in this node. */
  deleteNode(node: Node): void {
    const { path } = node;
    this.deleteNodesAtPath(path);
    if (this.beforeSelection && !pathEquals(this.beforeSelection.start.path, path)) {
      this.keepSelection(this.beforeSelection);
    }
  }

  /** Deletes the node at the path and the siblings behind it, `count` in all or as many as there are. */
  deleteNodesAtPath(path: Path, count = 1): void {
    if (path.length === 0) return;
    const first = path.at(-1)!;
    const siblings = this.document.nodeAtPath(pathParent(path))?.children ?? [];
    this.add({ op: 'delete', path, nodes: siblings.slice(first, first + count) });
  }

  /** Changes the node's text; nothing happens to a node without one. All edits of a text become one operation. */
  changeText(node: Node, change: Delta): void {
    const current = this.textOf(node);
    if (!current) return;
    const edit = this.#textEdits.get(node);
    if (!edit) {
      const delta = current.changedBy(change).toJson();
      const index = this.#operations.length;
      if (this.#update(node, { delta }, change)) this.#textEdits.set(node, { index, text: current, change });
      return;
    }
    edit.change = edit.change.compose(change);
    const attributes = { delta: edit.text.changedBy(edit.change).toJson() };
    const operation = this.#operations[edit.index]!;
    if (operation.op !== 'update') return;
    this.#operations[edit.index] = { ...operation, attributes, textChange: edit.change };
    this.#attributes.set(node, { ...this.#attributesOf(node), ...attributes });
  }

  /** The node's text as this transaction leaves it; null when it holds none. */
  textOf(node: Node): Delta | null {
    const known = this.#attributes.get(node);
    if (!known) return node.delta;
    const delta = attributeOf(known, 'delta');
    return Array.isArray(delta) ? Delta.fromJson(delta).textOnly() : null;
  }

  /**
   * Types text. Without attributes it looks like the character before it; toggled ones are the styles
   * that the user has switched on or off for this very text.
   */
  insertText(
    node: Node,
    index: number,
    text: string,
    { attributes, toggledAttributes }: { attributes?: Attributes; toggledAttributes?: Attributes } = {},
  ): void {
    const current = this.textOf(node);
    if (!current) return;
    const looks = attributes
      ? withoutFalse({ ...attributes, ...toggledAttributes })
      : typedLooks(current, index, toggledAttributes);
    this.changeText(node, new Delta().retain(index).insert(text, looks));
    this.keepSelection(caretAt(node.path, index + text.length));
  }

  /** Without attributes the new text looks like the character before it, or else like the text it replaces. */
  replaceText(node: Node, index: number, length: number, text: string, attributes?: Attributes): void {
    const current = this.textOf(node);
    if (!current) return;
    const looks =
      attributes ?? (index > 0 ? (looksAt(current, index - 1) ?? looksAt(current, index)) : undefined);
    this.changeText(node, new Delta().retain(index).delete(length).insert(text, looks));
    this.keepSelection(caretAt(node.path, index + text.length));
  }

  deleteText(node: Node, index: number, length: number): void {
    if (!this.textOf(node)) return;
    this.changeText(node, new Delta().retain(index).delete(length));
    this.keepSelection(caretAt(node.path, index));
  }

  /** Changes the looks of a stretch; a null removes its key. The selection stays. */
  formatText(node: Node, index: number, length: number, attributes: Attributes): void {
    if (!this.textOf(node)) return;
    this.changeText(node, new Delta().retain(index).retain(length, attributes));
    this.keepSelection(this.beforeSelection);
  }

  insertTextDelta(node: Node, index: number, delta: Delta): void {
    if (!this.textOf(node)) return;
    this.changeText(node, new Delta().retain(index).addAll(delta));
    this.keepSelection(caretAt(node.path, index + delta.length));
  }

  /**
   * Puts the right node's text behind the left one's, from the offsets on. The right node stays: the
   * caller deletes it.
   */
  mergeText(
    left: Node,
    right: Node,
    { leftOffset, rightOffset = 0 }: { leftOffset?: number; rightOffset?: number } = {},
  ): void {
    const leftText = this.textOf(left);
    const rightText = this.textOf(right);
    if (!leftText || !rightText) return;
    const joint = leftOffset ?? leftText.length;
    const change = new Delta().retain(joint).delete(leftText.length - joint);
    this.changeText(left, change.addAll(rightText.slice(rightOffset)));
    this.keepSelection(caretAt(left.path, joint));
  }

  /** Selects afterwards what is selected now, or what is given in terms of the document before the transaction. */
  keepSelection(selection: Selection | null = this.beforeSelection): void {
    this.#afterSelection = selection;
    this.#selectionMoves = true;
  }

  toJson(): Record<string, unknown> {
    const { afterSelection, beforeSelection } = this;
    return {
      ...(this.#operations.length > 0 && { operations: this.#operations.map(operationToJson) }),
      ...(afterSelection && { after_selection: afterSelection }),
      ...(beforeSelection && { before_selection: beforeSelection }),
    };
  }

  /** Adds an update of a node that stands in the document; false when the node is gone. */
  #update(node: Node, attributes: Attributes, textChange?: Delta): boolean {
    if (node.root !== this.document.root) return false;
    const oldAttributes = replacedAttributes(this.#attributesOf(node), attributes);
    const count = this.#operations.length;
    this.add({ op: 'update', path: node.path, attributes, oldAttributes, ...(textChange && { textChange }) });
    return this.#operations.length > count;
  }

  /** What comes later in this transaction builds on the new attributes. */
  #remember({ path, attributes }: UpdateOperation): void {
    const node = this.document.nodeAtPath(path);
    if (!node) return;
    this.#attributes.set(node, composeAttributes(this.#attributesOf(node), attributes) ?? {});
    if (Object.hasOwn(attributes, 'delta')) this.#textEdits.delete(node);
  }

  #attributesOf(node: Node): Attributes {
    return this.#attributes.get(node) ?? node.attributes;
  }

  #moved(place: Position): Position {
    let path: Path | null = place.path;
    for (const operation of this.#moves) path = path && mapPath(path, operation);
    return path ? { path, offset: place.offset } : place;
  }
}

/** Reads a stored transaction, to be applied to the document. Throws a `TypeError` when it has the wrong shape. */
export function transactionFromJson(document: Document, json: unknown): Transaction {
  const { operations, before_selection, after_selection } = recordFrom(json, 'A transaction');
  const transaction = new Transaction(
    document,
    before_selection ? selectionFromJson(before_selection) : null,
  );
  for (const operation of listFrom(operations, 'The operations of a transaction')) {
    transaction.add(operationFromJson(operation), false);
  }
  transaction.afterSelection = after_selection ? selectionFromJson(after_selection) : null;
  return transaction;
}

/** The looks of the character at the offset; none when it is plain or isn't there. */
function looksAt(text: Delta, offset: number): Attributes | undefined {
  const [character] = text.slice(offset, offset + 1);
  return isInsert(character) ? character.attributes : undefined;
}

/** The looks of text that is typed there: those of the letter before it, and what is switched on or off for it. */
export const typedLooks = (text: Delta, index: number, toggled: Attributes = {}): Attributes =>
  withoutFalse({ ...inheritedAttributes(text, index), ...toggled });

/** A style that is switched off is none: the text is stored like any that never had it. */
const withoutFalse = (attributes: Attributes): Attributes =>
  Object.fromEntries(Object.entries(attributes).filter(([, look]) => look !== false));

function inheritedAttributes(text: Delta, index: number): Attributes | undefined {
  const looks = index > 0 ? looksAt(text, index - 1) : undefined;
  if (!looks || Object.keys(looks).every((key) => inheritedTextAttributes.has(key))) return looks;
  // A letter within a link belongs to it. What stands for a thing, such as a mention, can't be written on.
  const isWithin = sameAttributes(looks, looksAt(text, index));
  return isWithin && !standsForObject(looks) ? looks : undefined;
}
