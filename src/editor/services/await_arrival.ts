import { askWhile } from '~/platform/ask_before_closing.ts';
import type { EditorState } from '../core/editor_state.ts';

/** Keeps the document open until something has come into it, wherever people go meanwhile. */
export async function awaitArrival(state: EditorState, arrival: Promise<void>): Promise<void> {
  state.arrivals.add(arrival);
  await askWhile(arrival).finally(() => state.arrivals.delete(arrival));
}
