import { EditorLog } from './editor_log.ts';
import { HistoryItem } from './history_item.ts';
import type { AppliedOperation, Operation } from './operation.ts';
import { isCollapsed, type Selection, selectionEquals } from './selection.ts';
import { goesOn, putsSyllable, type TypedWord, takesSyllable, typedWord, typingIn } from './typed_word.ts';

/** Applies operations, written for the document as it stands, and answers with what they really did. */
type Replay = (
  step: {
    operations: readonly Operation[];
    before: Selection | null;
    after: Selection | null;
    isUndo: boolean;
  },
  record: (applied: readonly AppliedOperation[]) => void,
) => void;

/** So many words a page can lose by a slip and have back. */
const steps = 1000;
/** Edits that follow each other within this time, in milliseconds, were meant as one, unless the caret went elsewhere. */
const sameMoment = 200;

/**
 * What the user can take back and do again. Only a fresh edit clears what can be done again; undo and
 * redo merely move steps between the two stacks.
 */
export class UndoManager {
  readonly undoStack: HistoryItem[] = [];
  readonly redoStack: HistoryItem[] = [];
  readonly #replay: Replay;
  readonly #maximum: number;
  /** The step that further edits may join. */
  #open: HistoryItem | null = null;
  #word: TypedWord | null = null;
  /** The step in which a Korean word was typed, while the present step has only taken away its last syllable. */
  #cut: { readonly item: HistoryItem; readonly word: TypedWord } | null = null;
  #isComposing = false;
  /** The step in which the word that is being composed has begun. */
  #composed: HistoryItem | null = null;
  #lastEdit = Number.NEGATIVE_INFINITY;
  /** What calls off each edit that is still on its way, as long as nothing else was done since. */
  #coming: readonly (() => void)[] = [];
  /** True until the handler of the event that brought the last edit has ended. */
  #isSameEvent = false;

  constructor(replay: Replay, maximum = steps) {
    this.#replay = replay;
    this.#maximum = maximum;
  }

  undo(): void {
    const callOff = this.#coming.at(-1);
    this.#coming = this.#coming.slice(0, -1);
    if (callOff) callOff();
    else this.#move('undo', this.undoStack, this.redoStack);
  }

  /** Lets an undo call off an edit that is still on its way: people mean what they did last. Returns what ends that. */
  announce(callOff: () => void): () => void {
    this.#coming = [...this.#coming, callOff];
    return () => {
      this.#coming = this.#coming.filter((other) => other !== callOff);
    };
  }

  redo(): void {
    this.#endLooks();
    this.#move('redo', this.redoStack, this.undoStack);
  }

  /**
   * Records an edit of the user. The selections are null when it was made apart from the caret. A typed word makes one
   * step, and so do edits of the same moment and place, and those of one event, however long a slow device takes for
   * them. A mere look leaves what can be done again.
   */
  record(
    applied: readonly AppliedOperation[],
    beforeSelection: Selection | null,
    afterSelection: Selection | null,
    isLook = false,
  ): void {
    if (applied.length === 0) {
      // The selection alone has moved: nothing to take back, nothing to clear.
      if (this.#open) this.#open.afterSelection = afterSelection ?? this.#open.afterSelection;
      return;
    }
    if (!isLook) this.redoStack.length = 0;
    this.#coming = [];
    const now = performance.now();
    const typing = typingIn(applied);
    if (this.#cut && putsSyllable(typing) && now - this.#lastEdit < sameMoment) this.#takeUp(this.#cut);
    this.#cut = null;
    const [item, word] = [this.#open, this.#word];
    const isComposed = item !== null && item === this.#composed && typing !== null;
    const isInWord = isComposed || goesOn(word, typing);
    const isOverWord =
      !isComposed && isInWord !== null && beforeSelection !== null && !isCollapsed(beforeSelection);
    const isElsewhere =
      beforeSelection !== null && !selectionEquals(beforeSelection, item?.afterSelection ?? beforeSelection);
    const isSameMoment = this.#isSameEvent || (now - this.#lastEdit < sameMoment && !isElsewhere);
    if (isOverWord || !(isInWord ?? isSameMoment)) this.seal();
    this.#lastEdit = now;
    this.#followEvent();
    this.#word = typing && typedWord(typing, isInWord ? word : null);
    if (!isComposed && item && word && typing && takesSyllable(word, typing)) {
      this.#cut = { item, word: { ...typedWord(typing, word), isDeletion: false } };
    }
    if (!this.#open) {
      this.#open = new HistoryItem(beforeSelection, afterSelection);
      this.#push(this.undoStack, this.#open);
    }
    if (this.#isComposing) this.#composed ??= this.#open;
    this.#open.add(applied);
    this.#open.lookedPast = this.redoStack.at(-1);
    this.#open.beforeSelection ??= beforeSelection;
    this.#open.afterSelection = afterSelection ?? this.#open.afterSelection;
  }

  /**
   * Called when the input method begins a word, and when the word is done. All that it shows meanwhile is one step, such
   * as "ni hao" before "你好": nobody wants that back.
   */
  compose(isComposing: boolean): void {
    this.#isComposing = isComposing;
    this.#composed = null;
  }

  /** Ends the current step: the next edit begins a new one. */
  seal(): void {
    if (this.#open) EditorLog.debug('editor', 'Seal history item');
    this.#open = null;
    this.#word = null;
    this.#cut = null;
  }

  /** Makes one step of the last two. */
  #takeUp({ item, word }: { item: HistoryItem; word: TypedWord }): void {
    item.join(this.undoStack.pop()!);
    this.#open = item;
    this.#word = word;
  }

  #followEvent(): void {
    if (this.#isSameEvent) return;
    this.#isSameEvent = true;
    queueMicrotask(() => {
      this.#isSameEvent = false;
    });
  }

  /** What one has looked at since the last undo is first as it was: for that document the next step was written. */
  #endLooks(): void {
    const next = this.redoStack.at(-1);
    const looks = this.undoStack.filter(({ lookedPast }) => next && lookedPast === next);
    for (const { inverse: operations, beforeSelection: after, afterSelection: before } of looks.reverse()) {
      this.#replay({ operations, before, after, isUndo: true }, () => this.undoStack.pop());
    }
  }

  #move(name: 'undo' | 'redo', from: HistoryItem[], to: HistoryItem[]): void {
    EditorLog.debug('editor', name);
    this.seal();
    let isIdle = true;
    while (isIdle && from.length > 0) {
      const step = from.at(-1)!;
      const { inverse: operations, beforeSelection: after, afterSelection: before } = step;
      isIdle = false;
      this.#replay({ operations, before, after, isUndo: name === 'undo' }, (applied) => {
        from.pop();
        // A step that no longer changes anything is skipped: the press undoes the one before it.
        isIdle = applied.length === 0;
        if (isIdle) return;
        const item = new HistoryItem(before, after);
        item.add(applied);
        item.lookedPast = step.lookedPast;
        this.#push(to, item);
      });
    }
  }

  #push(stack: HistoryItem[], item: HistoryItem): void {
    stack.push(item);
    if (stack.length > this.#maximum) stack.shift();
  }
}
