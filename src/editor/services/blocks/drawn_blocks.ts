import type { Node } from '~/editor/core/node.ts';
import type { PageDrawing } from './page_drawing.ts';
import type { TextDirection } from './text_direction.ts';

/** What of a block the caret moves in: its text, or its whole picture. */
export interface BlockContent {
  readonly element: HTMLElement;
  readonly isText: boolean;
  /** The direction of its text. */
  readonly direction: TextDirection;
  /** The direction of the block itself, which blocks without letters behind it take over. */
  readonly blockDirection: TextDirection;
}

/** Which elements show which blocks of one editor. Blocks enter and leave it as they are drawn. */
export class DrawnBlocks {
  readonly #frames = new WeakMap<Node, HTMLElement>();
  readonly #nodes = new WeakMap<Element, Node>();
  readonly #contents = new WeakMap<Node, BlockContent>();
  readonly #watchers = new WeakMap<Node, Set<() => void>>();
  readonly #drawings = new WeakMap<Node, PageDrawing>();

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
    for (const changed of this.#watchers.get(node) ?? []) changed();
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

  /** Calls back whenever the block's content is drawn anew, such as in another direction. */
  watchContent(node: Node, changed: () => void): () => void {
    const watchers = this.#watchers.get(node) ?? new Set();
    this.#watchers.set(node, watchers.add(changed));
    return () => watchers.delete(changed);
  }

  /** For a block that is drawn in sections: the page, or a long table. Answers with what takes it away again. */
  addDrawing(node: Node, drawing: PageDrawing): () => void {
    this.#drawings.set(node, drawing);
    return () => {
      if (this.#drawings.get(node) === drawing) this.#drawings.delete(node);
    };
  }

  /** The children in the sections between two heights of the window, or in the nearest one. */
  childrenNear(node: Node, top: number, bottom: number): readonly Node[] {
    return this.#drawings.get(node)?.blocksNear(top, bottom) ?? node.children;
  }

  /** Draws the sections that the block stands in, however far they are from the screen. */
  drawNow(node: Node): void {
    if (!node.parent || this.#frames.has(node)) return;
    this.drawNow(node.parent);
    this.#drawings.get(node.parent)?.drawNow(node);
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
