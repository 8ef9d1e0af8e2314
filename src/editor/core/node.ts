import { callSafely, type Stop } from '~/base/broadcast.ts';
import { type Attributes, attributeOf, composeAttributes, copyAttributes, isBlank } from './attributes.ts';
import { Delta } from './delta.ts';
import { EditorLog } from './editor_log.ts';
import { listFrom, recordFrom } from './json_shape.ts';
import { generateNodeId } from './node_id.ts';
import type { Path } from './path.ts';

export type NodeJson = {
  readonly type: string;
  readonly children?: readonly NodeJson[];
  readonly data?: Attributes;
};

type NodeMembers = {
  readonly type: string;
  readonly id?: string;
  readonly attributes?: Attributes;
  readonly children?: readonly Node[];
};

/** A call with all lines of a long log as its arguments would fail. */
const mostArguments = 10_000;

/**
 * One block of a document. Its type names its kind; its attributes hold its data, a text block's text
 * among them under "delta".
 *
 * Who draws a node subscribes to it alone. It tells of new attributes and of children that come or go,
 * not of changes inside its children.
 */
export class Node {
  readonly type: string;
  readonly id: string;
  /** What the embedding app keeps with this very node. A copy starts without it. */
  externalData: unknown = null;
  /** Passing notes of whoever made the node; never stored. */
  extraInfo: Attributes | null = null;
  /** Goes up with every change that the listeners hear of. */
  version = 0;

  #parent: Node | null = null;
  #attributes: Attributes;
  #children: Node[] = [];
  /** The list of children is out in the world: the next change makes a new one. */
  #childrenShared = false;
  /** Where this node last stood among its siblings. */
  #lastIndex = 0;
  #listeners: Set<() => void> | null = null;
  /** The list that `#text` was read from. */
  #textSource: unknown = null;
  #text: Delta | null = null;

  constructor({ type, id = generateNodeId(), attributes = {}, children = [] }: NodeMembers) {
    this.type = type;
    this.id = id;
    this.#attributes = attributes;
    if (children.length > 0) this.#place(0, children);
  }

  get parent(): Node | null {
    return this.#parent;
  }

  /** Never changed in place: a change brings a new map. */
  get attributes(): Attributes {
    return this.#attributes;
  }

  /** Never changed in place: who walks over it may move the nodes meanwhile. */
  get children(): readonly Node[] {
    this.#childrenShared = true;
    return this.#children;
  }

  /** The place among the siblings; -1 without a parent. */
  get index(): number {
    if (!this.#parent) return -1;
    const siblings = this.#parent.#children;
    // Neighbours that came or went have moved it a little, so the search goes outward.
    const last = Math.min(this.#lastIndex, siblings.length - 1);
    let distance = 0;
    while (siblings[last + distance] !== this && (last < distance || siblings[last - distance] !== this)) {
      distance++;
    }
    this.#lastIndex = siblings[last + distance] === this ? last + distance : last - distance;
    return this.#lastIndex;
  }

  get path(): Path {
    const path: number[] = [];
    for (let node: Node = this; node.#parent; node = node.#parent) path.push(node.index);
    return path.reverse();
  }

  /** The topmost node above this one; itself without a parent. */
  get root(): Node {
    let node: Node = this;
    while (node.#parent) node = node.#parent;
    return node;
  }

  get next(): Node | null {
    return this.#parent?.childAt(this.index + 1) ?? null;
  }

  get previous(): Node | null {
    return this.#parent?.childAt(this.index - 1) ?? null;
  }

  /** The block's text; null when it holds none. */
  get delta(): Delta | null {
    const stored = attributeOf(this.#attributes, 'delta');
    if (!Array.isArray(stored)) return null;
    if (stored !== this.#textSource) {
      this.#text = Delta.fromJson(stored).textOnly();
      this.#textSource = stored;
    }
    return new Delta(this.#text!.operations);
  }

  childAt(index: number): Node | null {
    return index < 0 ? null : (this.#children[index] ?? null);
  }

  childAtPath(path: Path): Node | null {
    let node: Node | null = this;
    for (const index of path) node = node?.childAt(index) ?? null;
    return node;
  }

  /** Calls the listener after each change; useful together with `version`. Answers with its stop. */
  subscribe(listener: () => void): Stop {
    const own = () => listener();
    this.#listeners ??= new Set();
    this.#listeners.add(own);
    return () => this.#listeners?.delete(own);
  }

  /** Puts a child at the index, or last. A child that stands elsewhere moves. */
  insert(child: Node, index = Number.POSITIVE_INFINITY): void {
    this.insertAll([child], index);
  }

  insertAll(children: readonly Node[], index = Number.POSITIVE_INFINITY): void {
    EditorLog.debug('editor', () => {
      const path = [...this.path, Math.min(index, this.#children.length)];
      return children.map((child) => `insert Node ${child} at path [${path.join(', ')}]}`).join('\n');
    });
    this.#place(index, children);
    this.#notify();
  }

  insertBefore(node: Node): void {
    node.unlink();
    this.#parent?.insert(node, this.index);
  }

  insertAfter(node: Node): void {
    node.unlink();
    this.#parent?.insert(node, this.index + 1);
  }

  /** Takes the node out of its parent; false when it has none. */
  unlink(): boolean {
    if (!this.#parent) return false;
    this.#parent.removeChildren(this.index, 1);
    return true;
  }

  /** Takes out `count` children from the index on, or as many as there are, and answers with them. */
  removeChildren(index: number, count: number): readonly Node[] {
    EditorLog.debug('editor', () =>
      this.#children
        .slice(index, index + count)
        .map((child) => `delete Node ${child} from path [${child.path.join(', ')}]`)
        .join('\n'),
    );
    const removed = this.#ownChildren().splice(index, count);
    for (const child of removed) child.#parent = null;
    if (removed.length > 0) this.#notify();
    return removed;
  }

  /** Lays the changes over the attributes; a null removes its key. */
  updateAttributes(changes: Attributes): void {
    this.#attributes = composeAttributes(this.#attributes, changes) ?? {};
    this.#notify();
  }

  /** A copy with ids of its own, down to the last child. */
  copyWith({ type, attributes, children }: Partial<Omit<NodeMembers, 'id'>> = {}): Node {
    const copy = new Node({
      type: type ?? this.type,
      attributes: attributes ?? this.#attributes,
      children: children ?? this.#children.map((child) => child.copyWith()),
    });
    copy.extraInfo = this.extraInfo;
    return copy;
  }

  /** Forgets the listeners of this node and of all below it. */
  dispose(): void {
    this.#listeners = null;
    for (const child of this.#children) child.dispose();
  }

  toJson(): NodeJson {
    return {
      type: this.type,
      ...(this.#children.length > 0 && { children: this.#children.map((child) => child.toJson()) }),
      ...(!isBlank(this.#attributes) && { data: composeAttributes(this.#attributes, null) ?? {} }),
    };
  }

  toString(): string {
    return `Node(id: ${this.id},
    type: ${this.type},
    attributes: ${JSON.stringify(this.#attributes)},
    children: [${this.#children.join(', ')}],
    )`;
  }

  #place(index: number, children: readonly Node[]): void {
    for (const child of children) child.unlink();
    const own = this.#ownChildren();
    const at = Math.min(Math.max(index, 0), own.length);
    if (own.length === 0) this.#children = [...children];
    else {
      for (let from = 0; from < children.length; from += mostArguments)
        own.splice(at + from, 0, ...children.slice(from, from + mostArguments));
    }
    children.forEach((child, offset) => {
      child.#parent = this;
      child.#lastIndex = at + offset;
    });
  }

  #ownChildren(): Node[] {
    if (this.#childrenShared) {
      this.#children = [...this.#children];
      this.#childrenShared = false;
    }
    return this.#children;
  }

  #notify(): void {
    this.version++;
    if (this.#listeners) for (const listener of [...this.#listeners]) callSafely(listener);
  }
}

/** Reads a stored node with all its children. Throws a `TypeError` when it has the wrong shape. */
export function nodeFromJson(json: unknown): Node {
  const { type, data = {}, children } = recordFrom(json, 'A node');
  if (typeof type !== 'string') throw new TypeError('The type of a node must be a text');
  return new Node({
    type,
    attributes: copyAttributes(recordFrom(data, 'The data of a node')),
    children: listFrom(children, 'The children of a node').map(nodeFromJson),
  });
}
