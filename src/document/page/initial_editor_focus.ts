import type { Document } from '~/editor/core/document.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';

/** Where writing begins in a page that holds no words yet. Null for a page that is opened to be read. */
export function initialEditorFocus({ root }: Document): Selection | null {
  const lines = root.children.filter(({ delta }) => delta);
  const [first] = lines;
  return first && lines.every(({ delta, children }) => delta!.length + children.length === 0)
    ? caretAt(first.path)
    : null;
}
