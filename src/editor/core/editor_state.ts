import { Broadcast } from '~/base/broadcast.ts';
import { SettableState } from '~/base/store.ts';
import { type Attributes, isBlank } from './attributes.ts';
import type { BlockType } from './block_type.ts';
import { BlockTypes } from './block_types.ts';
import type { Document } from './document.ts';
import { EditorLog } from './editor_log.ts';
import { EditorServices } from './editor_services.ts';
import type { SelectionType, SelectionUpdateReason, TransactionTime } from './enumerations.ts';
import type { Node } from './node.ts';
import { type AppliedOperation, applyOperation, operationToJson } from './operation.ts';
import { mapPath } from './operation_mapping.ts';
import type { Path } from './path.ts';
import { selectedNodes } from './selected_nodes.ts';
import { caretAt, type Selection } from './selection.ts';
import { isBackward, normalized } from './selection_order.ts';
import type { TextObject } from './text_object.ts';
import { Transaction } from './transaction.ts';
import { UndoManager } from './undo_manager.ts';

type TransactionEvent = {
  readonly time: TransactionTime;
  readonly transaction: Transaction;
  /** What the transaction did, in order; nothing yet before it. */
  readonly applied: readonly AppliedOperation[];
};

type ApplyOptions = {
  /** Whether the user can take it back. */
  readonly recordUndo?: boolean;
  /** Whether the selection becomes the transaction's; without one it is then cleared. */
  readonly updateSelection?: boolean;
  /** Whether it changes no words, but only shows more or less: what was undone can still be done again. */
  readonly isLook?: boolean;
};

type EditorStateOptions = {
  /** The kinds of block that the app knows. */
  readonly blockTypes?: readonly BlockType[];
  /** What can stand in a line in place of a letter. */
  readonly textObjects?: readonly TextObject[];
  /**
   * Adds to an edit what the document can't do without, such as a last line to type in. It is called
   * after each edit, with what that has done, but not after an undo or redo, and belongs to the same step as
   * the edit.
   */
  readonly completeEdit?: (followUp: Transaction, applied: readonly AppliedOperation[]) => void;
  /** Resolves once the screen shows the present state. */
  readonly nextFrame?: () => Promise<void>;
  /** How many steps can be taken back. */
  readonly historyLimit?: number;
};

/** One open document with its selection and its history. Every change goes through `apply`. */
export class EditorState {
  readonly document: Document;
  readonly blockTypes: BlockTypes;
  readonly undoManager: UndoManager;
  readonly services = new EditorServices();
  /** While false, `apply` does nothing. */
  editable = true;

  readonly selectionNotifier = new SettableState<Selection | null>(null);
  selectionType: SelectionType | null = null;
  selectionUpdateReason: SelectionUpdateReason = 'uiEvent';
  selectionExtraInfo: Attributes | null = null;
  /** Styles switched on or off for the next typed text. A new selection empties them. */
  readonly toggledStyles = new SettableState<{ readonly [style: string]: boolean }>({});

  /** Each transaction, right before and right after it changes the document; the selection moves later. */
  readonly transactionStream = new Broadcast<TransactionEvent>();
  /**
   * Each operation at the very moment when it has changed the document: whoever keeps a record of the
   * tree reads parents, siblings and attributes here, before the next operation changes them.
   */
  readonly operationStream = new Broadcast<AppliedOperation>();
  /** What is on its way into the document, such as a picture that is being stored. Who closes it waits for them. */
  readonly arrivals = new Set<Promise<void>>();

  readonly #options: EditorStateOptions;
  #applying = false;

  constructor(document: Document, options: EditorStateOptions = {}) {
    this.document = document;
    this.blockTypes = new BlockTypes(options.blockTypes ?? [], options.textObjects);
    this.#options = options;
    this.undoManager = new UndoManager(({ operations, before, after, isUndo }, record) => {
      if (!this.editable) return;
      const transaction = new Transaction(document, before);
      for (const operation of operations) transaction.add(operation, false);
      transaction.afterSelection = after;
      transaction.isUndo = isUndo;
      transaction.isReplay = true;
      const applied = this.#run(transaction, () => {
        const changes = this.#change(transaction);
        record(changes);
        return changes;
      });
      this.#selectAfter(transaction, after ?? (this.selection && this.#keptSelection(applied)));
    }, options.historyLimit);
  }

  get selection(): Selection | null {
    return this.selectionNotifier.state;
  }

  set selection(selection: Selection | null) {
    if (!isBlank(this.toggledStyles.state)) this.toggledStyles.state = {};
    this.selectionNotifier.state = selection;
  }

  /** Resolves, for a gesture or key of the user, once the screen shows the new selection. */
  async updateSelectionWithReason(
    selection: Selection | null,
    {
      reason = 'transaction',
      extraInfo = null,
    }: { reason?: SelectionUpdateReason; extraInfo?: Attributes | null } = {},
  ): Promise<void> {
    if (reason === 'uiEvent') this.selectionType = 'inline';
    this.selectionExtraInfo = extraInfo;
    this.selectionUpdateReason = reason;
    this.selection = selection;
    if (reason === 'uiEvent') await this.#options.nextFrame?.();
  }

  /** Changes the document, records the change for undo and moves the selection. */
  apply(
    transaction: Transaction,
    { recordUndo = true, updateSelection = true, isLook = false }: ApplyOptions = {},
  ): void {
    if (!this.editable) return;
    let selection = updateSelection ? transaction.afterSelection : this.selection;
    this.#run(transaction, () => {
      const applied = this.#change(transaction);
      if (applied.length > 0 && this.#options.completeEdit) {
        const followUp = new Transaction(this.document, selection);
        this.#options.completeEdit(followUp, applied);
        applied.push(...this.#change(followUp));
        selection = followUp.afterSelection ?? selection;
      }
      const { beforeSelection } = transaction;
      // An edit apart from the caret is recorded without selections, unless it has one of its own, as behind a date.
      const isApart = !updateSelection && beforeSelection === this.selection;
      if (recordUndo) {
        const [before, after] = isApart ? [null, null] : [beforeSelection, selection];
        this.undoManager.record(applied, before, after, isLook);
      }
      return applied;
    });
    if (updateSelection) this.#selectAfter(transaction, selection);
  }

  getNodeAtPath(path: Path): Node | null {
    return this.document.nodeAtPath(path);
  }

  /** The nodes that the selection touches, in the direction in which it was made. */
  getNodesInSelection(selection: Selection): Node[] {
    const { start, end } = normalized(this, selection);
    const first = this.document.nodeAtPath(start.path);
    const last = this.document.nodeAtPath(end.path);
    if (!first || !last) return [];
    const nodes = [...selectedNodes(this.blockTypes, first, last)];
    return isBackward(this, selection) ? nodes.reverse() : nodes;
  }

  dispose(): void {
    this.transactionStream.close();
    this.operationStream.close();
    this.document.root.dispose();
    this.selectionNotifier.close();
    this.toggledStyles.close();
  }

  #run(transaction: Transaction, change: () => readonly AppliedOperation[]): readonly AppliedOperation[] {
    if (this.#applying) throw new Error('A transaction was applied in the middle of another one');
    this.#applying = true;
    let applied: readonly AppliedOperation[];
    try {
      this.transactionStream.emit({ time: 'before', transaction, applied: [] });
      applied = change();
    } finally {
      this.#applying = false;
    }
    this.transactionStream.emit({ time: 'after', transaction, applied });
    return applied;
  }

  #change(transaction: Transaction): AppliedOperation[] {
    const applied: AppliedOperation[] = [];
    for (const operation of transaction.operations) {
      EditorLog.debug('editor', () => `apply op: ${JSON.stringify(operationToJson(operation))}`);
      const done = applyOperation(this.document, operation);
      if (!done) continue;
      applied.push(done);
      this.operationStream.emit(done);
    }
    return applied;
  }

  /** The selection after an undo apart from the caret: where it was, or at the change if its block is gone. */
  #keptSelection(applied: readonly AppliedOperation[]): Selection | null {
    const kept = [this.selection!.start, this.selection!.end].map(({ path, offset }) => {
      const now = applied.reduce<Path | null>((at, operation) => at && mapPath(at, operation), path);
      const node = now && this.document.nodeAtPath(now);
      return node && { path: now, offset: Math.min(offset, node.delta?.length ?? 1) };
    });
    const [start, end] = kept;
    const changed = changedNode(applied);
    if (start && end) return { start, end };
    return changed && caretAt(changed.path, changed.delta?.length);
  }

  #selectAfter(transaction: Transaction, selection: Selection | null): void {
    this.selectionUpdateReason = 'transaction';
    if (transaction.selectionExtraInfo) this.selectionExtraInfo = transaction.selectionExtraInfo;
    this.selection = selection;
  }
}

/** The last block that has changed, or the one before those that were deleted. */
export function changedNode(applied: readonly AppliedOperation[]): Node | null {
  const last = applied.at(-1);
  if (!last) return null;
  const changed = last.op === 'update' ? last.node : last.op === 'insert' ? last.nodes.at(-1) : null;
  return changed ?? last.previousSibling ?? last.parent?.childAt(0) ?? null;
}

/** A transaction on the state's document that begins at its present selection. */
export const createTransaction = (state: EditorState): Transaction =>
  new Transaction(state.document, state.selection);
