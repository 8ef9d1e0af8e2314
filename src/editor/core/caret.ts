import type { EditorState } from './editor_state.ts';
import type { Node } from './node.ts';
import { isCollapsed } from './selection.ts';

/** The block that somebody writes in, and the place in its text. */
export type Caret = { readonly node: Node; readonly offset: number };

/** Null while something is selected, or nothing. */
export function caretIn({ selection, document }: EditorState): Caret | null {
  const node = selection && isCollapsed(selection) ? document.nodeAtPath(selection.end.path) : null;
  return node && { node, offset: selection!.end.offset };
}
