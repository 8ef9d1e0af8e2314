import type { Node } from '~/editor/core/node.ts';
import type { PageDrawing } from './page_drawing.ts';
import type { TextDirection } from './text_direction.ts';

/** What of a block the caret moves in: its text, or its whole picture. */
export interface BlockContent {
  readonly element: HTMLElement;
  readonly isText: boolean;
  readonly direction: TextDirection;
}

/** The children between two heights of the window, or the nearest ones. */
type ChildrenNear = (top: number, bottom: number) => readonly Node[];

/** Which elements show which blocks of one editor. Blocks enter and leave it as they are drawn. */
export class DrawnBlocks {
  readonly #frames = new WeakMap<Node, HTMLElement>();
  readonly #nodes = new WeakMap<Element, Node>();
  readonly #contents = new WeakMap<Node, BlockContent>();
  readonly #watchers = new WeakMap<Node, () => void>();
  readonly #layouts = new WeakMap<Node, ChildrenNear>();
  /** Null while no page is on the screen. */
  page: PageDrawing | null = null;

  /** `frame` holds the whole block with its children. Answers with what takes it away again. */
  addFrame(node: Node, frame: HTMLElement): () => void {
    this.#frames.set(node, frame);
    this.#nodes.set(frame, node);
    return () => {
      if (this.#frames.get(node) === frame) this.#frames.delete(node);
    };
  }

  addContent(node: Node, content: BlockContent): () => void {
    this.#contents.set(node, content);
    this.#watchers.get(node)?.();
    return () => {
      if (this.#contents.get(node) === content) this.#contents.delete(node);
    };
  }

  frameOf(node: Node): HTMLElement | null {
    return this.#frames.get(node) ?? null;
  }

  /** Null for a block that isn't drawn, and for one that is a mere frame for others. */
  contentOf(node: Node): BlockContent | null {
    return this.#contents.get(node) ?? null;
  }

  /** Calls back whenever the block's content is drawn anew, such as in another direction. One listener a block. */
  watchContent(node: Node, changed: () => void): () => void {
    this.#watchers.set(node, changed);
    return () => this.#watchers.delete(node);
  }

  /** For a block with so many children that nobody should measure them all. Answers with what takes it away again. */
  addLayout(node: Node, near: ChildrenNear): () => void {
    this.#layouts.set(node, near);
    return () => this.#layouts.delete(node);
  }

  childrenNear(node: Node, top: number, bottom: number): readonly Node[] {
    return this.#layouts.get(node)?.(top, bottom) ?? node.children;
  }

  /** The innermost block that the element belongs to. */
  nodeAt(element: Element): Node | null {
    for (let at: Element | null = element; at; at = at.parentElement) {
      const node = this.#nodes.get(at);
      if (node) return node;
    }
    return null;
  }
}
