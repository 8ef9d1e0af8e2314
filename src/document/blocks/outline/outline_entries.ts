import { Store } from '~/base/store.ts';
import { textUnder } from '~/editor/core/attributes.ts';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { Document } from '~/editor/core/document.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import type { AppliedOperation } from '~/editor/core/operation.ts';

export interface OutlineEntry {
  readonly heading: Node;
  readonly text: string;
  readonly level: number;
}

/** The headings with words that stand in no other block. */
const outlineOf = ({ root }: Document, types: BlockTypes): readonly OutlineEntry[] =>
  root.children
    .filter(({ type }) => type === 'heading')
    .map((heading) => ({
      heading,
      text: heading.delta ? types.inWords(heading.delta).toPlainText() : '',
      level: Number(textUnder(heading.attributes, 'level')),
    }))
    .filter(({ text }) => text !== '');

/** A document's headings, kept up to date while people write. Watchers are only called when these change. */
class Outline extends Store<readonly OutlineEntry[]> {
  constructor(state: EditorState) {
    const read = () => outlineOf(state.document, state.blockTypes);
    super(read());
    state.transactionStream.subscribe(({ time, applied }) => {
      if (time === 'after' && applied.some(isOfHeading)) this.emit(read());
    });
  }
}

const isOfHeading = (change: AppliedOperation): boolean =>
  (change.op === 'update' ? [change.node] : change.nodes).some(({ type }) => type === 'heading');

const outlines = new WeakMap<EditorState, Outline>();

/** Shared by all outlines in a document. */
export function outlineIn(state: EditorState): Outline {
  const outline = outlines.get(state) ?? new Outline(state);
  outlines.set(state, outline);
  return outline;
}
