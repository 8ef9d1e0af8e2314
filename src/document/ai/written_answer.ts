import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { isEmptyLine, paragraphNode } from '~/editor/core/node_builders.ts';
import { lastWithin, nodesBetween } from '~/editor/core/node_iterator.ts';
import { type Path, pathNext, pathParent } from '~/editor/core/path.ts';
import { textDifference } from '~/editor/core/text_difference.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { proseToBlocks } from '~/editor/formats/markdown/read_prose.ts';
import { inLines } from '~/editor/formats/table_cells.ts';

/** The blocks as the AI has written them, with their texts. People may have written in them since. */
type WrittenBlocks = ReadonlyMap<Node, string>;

const textOf = ({ delta }: Node): string => delta?.toPlainText() ?? '';

/** What the AI has written beside a line. It can go again, and nothing that people have written goes with it. */
export class WrittenAnswer {
  readonly #state: EditorState;
  /** The answer comes in its place where it is empty, else below it. */
  readonly #line: Node;
  readonly #isLineEmpty: boolean;
  #written: WrittenBlocks = new Map();

  constructor(state: EditorState, line: Node) {
    this.#state = state;
    this.#line = line;
    this.#isLineEmpty = isEmptyLine(line);
  }

  /** What the next answer takes the place of, as far as it still stands in the document. */
  get replaced(): readonly Node[] {
    if (this.#written.size > 0) return this.#standing.filter(({ parent }) => !this.#written.has(parent!));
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
    const { blockTypes } = this.#state;
    return this.#standing
      .flatMap(({ delta }) => (delta ? blockTypes.inWords(delta).toPlainText() : []))
      .join('\n')
      .trim();
  }

  /** Puts the answer, which is Markdown, in the place of the one before, as one step to undo. */
  write(answer: string): void {
    const blocks = this.#read(answer);
    const place = this.#place;
    this.#change((transaction) => {
      transaction.insertNodes(place, blocks);
      if (this.#written.size > 0) this.#takeAway(transaction, this.replaced);
      else for (const node of this.replaced) transaction.deleteNode(node);
    });
    this.#written = new Map(
      blocks
        .map((_, index) => this.#state.getNodeAtPath([...pathParent(place), place.at(-1)! + index])!)
        .flatMap((node) => [...nodesBetween(node, lastWithin(node))])
        .map((node) => [node, textOf(node)]),
    );
  }

  /** A table's cell holds lines alone. */
  #read(answer: string): readonly Node[] {
    const { blockTypes } = this.#state;
    const blocks = proseToBlocks(answer);
    const fitting = this.line && blockTypes.cellOf(this.line) ? [inLines(blocks)] : blocks;
    const { textDirection } = this.#line.attributes;
    if (typeof textDirection !== 'string') return fitting;
    for (const node of fitting.flatMap((block) => [...nodesBetween(block, lastWithin(block))])) {
      if (blockTypes.named(node.type)?.hasTextDirection) node.updateAttributes({ textDirection });
    }
    return fitting;
  }

  /** Takes the answer away. The empty line that it came for is back then; answers with where that stands. */
  discard(): Path | null {
    const place = this.#place;
    this.#change((transaction) => {
      if (this.#isLineEmpty) transaction.insertNode(place, paragraphNode());
      this.#takeAway(transaction, this.replaced);
    });
    this.#written = new Map();
    return this.#isLineEmpty ? place : null;
  }

  get #standing(): readonly Node[] {
    return [...this.#written.keys()].filter((node) => this.#isThere(node));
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
  #takeAway(transaction: Transaction, nodes: readonly Node[]): void {
    for (const node of nodes.filter((one) => this.#written.has(one))) {
      // A table that has come with it keeps its cells, and each of them a line to write in.
      const isInOwnCell = this.#written.has(this.#state.blockTypes.cellOf(node)!);
      if (this.#isAsWritten(node) && !isInOwnCell) {
        transaction.deleteNode(node);
        continue;
      }
      const change = new Delta();
      for (const { kind, length } of this.#changesOf(node)) {
        if (kind === 'insert') change.retain(length);
        if (kind === 'equal') change.delete(length);
      }
      transaction.changeText(node, change);
      this.#takeAway(transaction, node.children);
    }
  }

  #isAsWritten(node: Node): boolean {
    const isOwn = this.#written.has(node) && this.#changesOf(node).every(({ kind }) => kind !== 'insert');
    return isOwn && node.children.every((child) => this.#isAsWritten(child));
  }

  #changesOf(node: Node) {
    return textDifference(this.#written.get(node)!, textOf(node));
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
