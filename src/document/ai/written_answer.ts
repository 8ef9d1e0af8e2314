import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { isEmptyLine, paragraphNode } from '~/editor/core/node_builders.ts';
import { type Path, pathNext, pathParent } from '~/editor/core/path.ts';
import { textDifference } from '~/editor/core/text_difference.ts';
import type { Transaction } from '~/editor/core/transaction.ts';

/** A block as the AI has written it. People may have written in it since. */
interface WrittenBlock {
  readonly node: Node;
  readonly text: string;
}

/** What the AI has written beside a line. It can go again, and nothing that people have written goes with it. */
export class WrittenAnswer {
  readonly #state: EditorState;
  /** The answer comes in its place where it is empty, else below it. */
  readonly #line: Node;
  readonly #isLineEmpty: boolean;
  #written: readonly WrittenBlock[] = [];

  constructor(state: EditorState, line: Node) {
    this.#state = state;
    this.#line = line;
    this.#isLineEmpty = isEmptyLine(line);
  }

  /** What the next answer takes the place of, as far as it still stands in the document. */
  get replaced(): readonly Node[] {
    if (this.#written.length > 0) return this.#standing.map(({ node }) => node);
    return isEmptyLine(this.#line) && this.#isThere(this.#line) ? [this.#line] : [];
  }

  /** The line beside which it all began; null when somebody has deleted it. */
  get line(): Node | null {
    return this.#isThere(this.#line) ? this.#line : null;
  }

  /** Whether an answer stands in the document. */
  get isThere(): boolean {
    return this.#standing.length > 0;
  }

  get text(): string {
    return this.#standing
      .map(({ node }) => this.#state.blockTypes.inWords(node.delta!).toPlainText())
      .join('\n')
      .trim();
  }

  /** Puts the answer in the place of the one before, as one step to undo. Each of its lines is a paragraph. */
  write(answer: string): void {
    const lines = answer.split(/\r\n?|\n/);
    const { textDirection } = this.#line.attributes;
    const place = this.#place;
    this.#change((transaction) => {
      transaction.insertNodes(
        place,
        lines.map((text) =>
          paragraphNode({ text, ...(typeof textDirection === 'string' && { textDirection }) }),
        ),
      );
      if (this.#written.length > 0) this.#takeAway(transaction);
      else for (const node of this.replaced) transaction.deleteNode(node);
    });
    this.#written = lines.map((text, index) => {
      const path = [...pathParent(place), place.at(-1)! + index];
      return { node: this.#state.getNodeAtPath(path)!, text };
    });
  }

  /** Takes the answer away. The empty line that it came for is back then; answers with where that stands. */
  discard(): Path | null {
    const place = this.#place;
    this.#change((transaction) => {
      if (this.#isLineEmpty) transaction.insertNode(place, paragraphNode());
      this.#takeAway(transaction);
    });
    this.#written = [];
    return this.#isLineEmpty ? place : null;
  }

  get #standing(): readonly WrittenBlock[] {
    return this.#written.filter(({ node }) => this.#isThere(node));
  }

  get #place(): Path {
    const [first] = this.replaced;
    if (first) return first.path;
    return this.line ? pathNext(this.#line.path) : [this.#state.document.root.children.length];
  }

  #isThere(node: Node): boolean {
    return node.root === this.#state.document.root;
  }

  /** What people have written into a block, or put beneath it, stays. */
  #takeAway(transaction: Transaction): void {
    for (const { node, text } of this.#standing) {
      const slices = textDifference(text, node.delta!.toPlainText());
      if (!node.childAt(0) && slices.every(({ kind }) => kind !== 'insert')) {
        transaction.deleteNode(node);
        continue;
      }
      const change = new Delta();
      for (const { kind, length } of slices) {
        if (kind === 'insert') change.retain(length);
        if (kind === 'equal') change.delete(length);
      }
      transaction.changeText(node, change);
    }
  }

  /** One step to undo. Whoever writes elsewhere meanwhile keeps the caret. */
  #change(edit: (transaction: Transaction) => void): void {
    const transaction = createTransaction(this.#state);
    edit(transaction);
    transaction.keepSelection();
    this.#state.undoManager.seal();
    this.#state.apply(transaction);
    this.#state.undoManager.seal();
  }
}
