import type { Document } from '~/editor/core/document.ts';
import { findNode } from '~/editor/core/find_node.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';

/**
 * Where writing begins: at the block that somebody was led to, and in a page of nothing but empty lines. Null for a
 * page that is opened to be read, or looked at.
 */
export function initialEditorFocus({ root }: Document, blockId?: string): Selection | null {
  const wanted = blockId && findNode(root, blockId);
  if (wanted) return caretAt(wanted.path);
  const [first] = root.children;
  const isBlank = root.children.every(({ delta, children }) => delta?.length === 0 && children.length === 0);
  return first && isBlank ? caretAt(first.path) : null;
}
