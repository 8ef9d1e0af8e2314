import { useStore } from '~/base/react.ts';
import { SettableState } from '~/base/store.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { awaitArrival } from '~/editor/services/await_arrival.ts';

/** The blocks whose picture is still being read. The page's root stands for its cover. */
const waiting = new SettableState<ReadonlySet<Node>>(new Set());

/** Shows that the block's picture is coming, and keeps the document open until it is there. */
export async function awaitPicture(state: EditorState, node: Node, arrival: Promise<void>): Promise<void> {
  waiting.state = new Set([...waiting.state, node]);
  await awaitArrival(state, arrival).finally(() => {
    waiting.state = new Set([...waiting.state].filter((other) => other !== node));
  });
}

export const useIsPictureComing = (node: Node): boolean => useStore(waiting, (nodes) => nodes.has(node));
