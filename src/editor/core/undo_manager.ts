import { EditorLog } from './editor_log.ts';
import { type AppliedOperation, invertOperation, type Operation } from './operation.ts';
import type { Selection } from './selection.ts';

/** One step that the user can take back. Further edits join it until it is sealed. */
export type HistoryItem = {
  readonly operations: AppliedOperation[];
  beforeSelection: Selection | null;
  afterSelection: Selection | null;
  sealed: boolean;
};

/** Applies operations, written for the document as it stands, and answers with what they really did. */
type Replay = (
  step: { operations: readonly Operation[]; before: Selection | null; after: Selection | null },
  record: (applied: readonly AppliedOperation[]) => void,
) => void;

const steps = 20;
const sealDelay = 200;

/**
 * What the user can take back and do again. Only a fresh edit clears what can be done again; undo and
 * redo merely move steps between the two stacks.
 */
export class UndoManager {
  readonly undoStack: HistoryItem[] = [];
  readonly redoStack: HistoryItem[] = [];
  readonly #replay: Replay;
  readonly #maximum: number;
  #sealTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(replay: Replay, maximum = steps) {
    this.#replay = replay;
    this.#maximum = maximum;
  }

  undo(): void {
    this.#move('undo', this.undoStack, this.redoStack);
  }

  redo(): void {
    this.#move('redo', this.redoStack, this.undoStack);
  }

  /** Takes in an edit of the user. Those that follow each other quickly make one step. */
  record(
    applied: readonly AppliedOperation[],
    beforeSelection: Selection | null,
    afterSelection: Selection | null,
  ): void {
    const last = this.undoStack.at(-1);
    const open = last?.sealed === false ? last : null;
    if (applied.length === 0) {
      // The selection alone has moved: nothing to take back, nothing to clear.
      if (open) open.afterSelection = afterSelection;
      return;
    }
    this.redoStack.length = 0;
    if (open) {
      for (const operation of applied) open.operations.push(operation);
      open.beforeSelection ??= beforeSelection;
      open.afterSelection = afterSelection;
    } else {
      this.#push(this.undoStack, {
        operations: [...applied],
        beforeSelection,
        afterSelection,
        sealed: false,
      });
    }
    clearTimeout(this.#sealTimer);
    this.#sealTimer = setTimeout(() => this.seal(), sealDelay);
  }

  /** Ends the current step: the next edit begins a new one. */
  seal(): void {
    clearTimeout(this.#sealTimer);
    const last = this.undoStack.at(-1);
    if (!last) return;
    EditorLog.debug('editor', 'Seal history item');
    last.sealed = true;
  }

  dispose(): void {
    clearTimeout(this.#sealTimer);
  }

  #move(name: 'undo' | 'redo', from: HistoryItem[], to: HistoryItem[]): void {
    EditorLog.debug('editor', name);
    const item = from.at(-1);
    if (!item) return;
    const { beforeSelection: after, afterSelection: before } = item;
    this.#replay({ operations: item.operations.map(invertOperation).reverse(), before, after }, (applied) => {
      from.pop();
      // A step whose blocks are all gone has nothing to move.
      if (applied.length === 0) return;
      this.#push(to, {
        operations: [...applied],
        beforeSelection: before,
        afterSelection: after,
        sealed: true,
      });
    });
  }

  #push(stack: HistoryItem[], item: HistoryItem): void {
    stack.push(item);
    if (stack.length > this.#maximum) stack.shift();
  }
}
