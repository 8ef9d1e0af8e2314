import type { Stop } from '~/base/broadcast.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { applyAsOne, trialOf } from '~/editor/core/one_transaction.ts';
import type { AppliedOperation } from '~/editor/core/operation.ts';
import { mapPath } from '~/editor/core/operation_mapping.ts';
import { pathEquals } from '~/editor/core/path.ts';
import {
  caretAt,
  collapsedAt,
  type Position,
  type Selection,
  selectionEquals,
} from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { isRetain } from '~/editor/core/text_operation.ts';

/**
 * The place for something that is still on its way. Whoever writes on meanwhile writes behind it, and an undo calls it
 * off.
 */
export class HeldPlace {
  readonly #state: EditorState;
  #selection: Selection | null;
  #isCalledOff = false;
  readonly release: Stop;

  constructor(state: EditorState) {
    this.#state = state;
    this.#selection = state.selection && normalized(state, state.selection);
    const stops = [
      state.operationStream.subscribe((operation) => {
        this.#selection = this.#selection && selectionAfter(this.#selection, operation);
      }),
      state.undoManager.announce(() => {
        this.#isCalledOff = true;
      }),
    ];
    this.release = () => {
      for (const stop of stops) stop();
    };
  }

  get isCalledOff(): boolean {
    return this.#isCalledOff;
  }

  /** Makes the edit there. A caret that is elsewhere by now stays where it is. */
  fill(edit: (state: EditorState) => void): void {
    if (this.#isCalledOff) return;
    const state = this.#state;
    const { selection: present } = state;
    const place = this.#selection ?? present;
    if (!place) return;
    if (!present || selectionEquals(normalized(state, present), place)) {
      if (!present) state.selection = place;
      edit(state);
      return;
    }
    const caret = caretAfter(state, present.end, place, edit);
    applyAsOne(state, (trial) => {
      trial.selection = place;
      edit(trial);
      trial.selection = caret ?? trial.selection;
    });
  }
}

function selectionAfter({ start, end }: Selection, operation: AppliedOperation): Selection | null {
  const [first, last] = [positionAfter(start, operation), positionAfter(end, operation)];
  // Typing over the selection deletes it, and leaves a caret.
  const isEdited =
    operation.op === 'update' && [start, end].some(({ path }) => pathEquals(path, operation.path));
  return first && (last && !isEdited ? { start: first, end: last } : collapsedAt(first));
}

function positionAfter({ path, offset }: Position, operation: AppliedOperation): Position | null {
  const moved = mapPath(path, operation);
  if (!moved) return null;
  const change = operation.op === 'update' && pathEquals(path, operation.path) ? operation.textChange : null;
  if (!change) return { path: moved, offset };
  const [before] = change.transform(new Delta().retain(offset).insert(mark));
  return { path: moved, offset: isRetain(before) ? before.retain : 0 };
}

/** Nobody types it. In a copy of the document it goes along with the letters beside it. */
const mark = '\ufdd0';

/** Where the caret will stand once the edit is made in the place; null for one beside a block without text. */
function caretAfter(
  state: EditorState,
  caret: Position,
  place: Selection,
  edit: (state: EditorState) => void,
): Selection | null {
  const trial = trialOf(state);
  const node = trial.getNodeAtPath(caret.path);
  if (!node?.delta) return null;
  const transaction = createTransaction(trial);
  transaction.changeText(node, new Delta().retain(caret.offset).insert(mark));
  trial.apply(transaction);
  const moved = (at: Position) =>
    pathEquals(at.path, caret.path) && at.offset > caret.offset ? { ...at, offset: at.offset + 1 } : at;
  trial.selection = { start: moved(place.start), end: moved(place.end) };
  edit(trial);
  for (const { path, delta } of nodesBetween(trial.document.root)) {
    const offset = delta?.toPlainText().indexOf(mark) ?? -1;
    if (offset >= 0) return caretAt(path, offset);
  }
  return null;
}
