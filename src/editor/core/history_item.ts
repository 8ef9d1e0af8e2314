import { type Attributes, copyAttributes, isBlank } from './attributes.ts';
import { type AppliedOperation, invertOperation, type Operation } from './operation.ts';
import { pathEquals } from './path.ts';
import type { Selection } from './selection.ts';

/** One step that the user can take back, or do again. */
export class HistoryItem {
  beforeSelection: Selection | null;
  afterSelection: Selection | null;
  /** For a mere look: the undone step that was the next to do again, and still is. */
  lookedPast: HistoryItem | undefined;
  /** What takes back each operation of the step, in the order in which they were done. */
  readonly #inverses: Operation[] = [];

  constructor(beforeSelection: Selection | null, afterSelection: Selection | null) {
    this.beforeSelection = beforeSelection;
    this.afterSelection = afterSelection;
  }

  /** What takes the step back, written for the document as the step has left it. */
  get inverse(): Operation[] {
    return this.#inverses.toReversed();
  }

  /** Takes in the step that has followed this one. */
  join(next: HistoryItem): void {
    for (const inverse of next.#inverses) this.#add(inverse);
    this.afterSelection = next.afterSelection;
  }

  add(applied: readonly AppliedOperation[]): void {
    for (const operation of applied) this.#add(invertOperation(operation));
  }

  /** Of a text only the change is kept, one for all edits in a row: whole texts would fill the memory. */
  #add(inverse: Operation): void {
    const last = this.#inverses.at(-1);
    if (inverse.op !== 'update' || !inverse.textChange) {
      this.#inverses.push(inverse);
      return;
    }
    const { textChange } = inverse;
    const attributes = withoutText(inverse.attributes);
    if (
      last?.op === 'update' &&
      last.textChange &&
      pathEquals(last.path, inverse.path) &&
      isBlank(attributes)
    ) {
      this.#inverses[this.#inverses.length - 1] = {
        ...last,
        textChange: textChange.compose(last.textChange),
      };
    } else {
      this.#inverses.push({ ...inverse, attributes, oldAttributes: withoutText(inverse.oldAttributes) });
    }
  }
}

function withoutText(attributes: Attributes): Attributes {
  const others = copyAttributes(attributes);
  delete others.delta;
  return others;
}
