import { Store } from '~/base/store.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';

interface Place {
  readonly isWriting: boolean;
  /** The cell of a table that the whole selection stands in. */
  readonly cell: Node | null;
}

/** What blocks show of the place where somebody writes. Watchers aren't called for each letter. */
class WritingPlace extends Store<Place> {
  constructor(state: EditorState) {
    super(placeOf(state));
    const follow = () => this.emit(placeOf(state));
    state.selectionNotifier.subscribe(follow);
    state.transactionStream.subscribe(({ time }) => time === 'after' && follow());
  }
}

function placeOf({ selection, document, blockTypes }: EditorState): Place {
  if (!selection) return { isWriting: false, cell: null };
  const [start, end] = [selection.start, selection.end].map(({ path }) => {
    const node = document.nodeAtPath(path);
    return node && blockTypes.cellOf(node);
  });
  return { isWriting: true, cell: start === end ? (end ?? null) : null };
}

const places = new WeakMap<EditorState, WritingPlace>();

/** All blocks of a document share one. */
export function writingPlaceIn(state: EditorState): WritingPlace {
  const place = places.get(state) ?? new WritingPlace(state);
  places.set(state, place);
  return place;
}
