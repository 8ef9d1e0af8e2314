import type { Document } from '~/editor/core/document.ts';
import { findNode } from '~/editor/core/find_node.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';

/**
 * Where writing begins: at the block that somebody was led to, and in a page that holds no words yet. Null for a
 * page that is opened to be read.
 */
export function initialEditorFocus({ root }: Document, blockId?: string): Selection | null {
  const wanted = blockId && findNode(root, blockId);
  if (wanted) return caretAt(wanted.path);
  const lines = root.children.filter(({ delta }) => delta);
  const [first] = lines;
  return first && lines.every(({ delta, children }) => delta!.length + children.length === 0)
    ? caretAt(first.path)
    : null;
}
