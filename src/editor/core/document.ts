import type { Attributes } from './attributes.ts';
import { recordFrom } from './json_shape.ts';
import { Node, type NodeJson, nodeFromJson } from './node.ts';
import { type Path, pathParent } from './path.ts';

/** The tree of one page. Edits reach it as transactions, through the editor state. */
export class Document {
  readonly root: Node;

  constructor(root: Node) {
    this.root = root;
  }

  nodeAtPath(path: Path): Node | null {
    return this.root.childAtPath(path);
  }

  /** Puts the nodes before the one at the path, or last. False when the path leads nowhere. */
  insert(path: Path, nodes: readonly Node[]): boolean {
    const parent = path.length > 0 && nodes.length > 0 ? this.nodeAtPath(pathParent(path)) : null;
    parent?.insertAll(nodes, path.at(-1)!);
    return parent !== null;
  }

  /** Takes out the node at the path and the siblings behind it, `count` in all or as many as there are. */
  delete(path: Path, count = 1): boolean {
    const first = path.length > 0 && count > 0 ? this.nodeAtPath(path) : null;
    first?.parent?.removeChildren(path.at(-1)!, count);
    return first !== null;
  }

  update(path: Path, attributes: Attributes): boolean {
    const node = this.nodeAtPath(path);
    node?.updateAttributes(attributes);
    return node !== null;
  }

  /** Whether there is nothing to read: no block, or one text block without a text. */
  get isEmpty(): boolean {
    const first = this.root.childAt(0);
    return !first || (!this.root.childAt(1) && first.delta?.toPlainText() === '');
  }

  toJson(): { document: NodeJson } {
    return { document: this.root.toJson() };
  }
}

/** Reads a stored document. Throws a `TypeError` when it has the wrong shape. */
export const documentFromJson = (json: unknown): Document =>
  new Document(nodeFromJson(recordFrom(json, 'A stored document').document));

export const blankDocument = (): Document => new Document(new Node({ type: 'page' }));
