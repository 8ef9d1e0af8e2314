import { Node } from '~/editor/core/node.ts';
import { linkedText } from './linked_text.ts';

/** How plain text writes an item: "• tea", "☑ tea" or "3. tea", and what stands beneath it further in. */
const item = /^(\s*)(?:([•◦▪‣])|([☐☑☒])|(\d{1,9}|[a-z]{1,2}|[IVXLCDM]+)\.)\s+(\S.*)$/;

/**
 * The items of a list that comes as mere text, without the signs that the list itself has. Bullets become items of the
 * `type` among which they are pasted. Null for any other text.
 */
export function listInText(text: string, type: string): Node[] | null {
  const lines = text.replace(/\n$/, '').split('\n');
  const found = lines.map((line) => item.exec(line));
  // The number of a single line may be a part of it, as in "24. December".
  if (lines.length === 1 ? !found[0]?.[2] : !found.every(Boolean)) return null;
  const root = new Node({ type: 'page' });
  const open = [{ node: root, depth: -1 }];
  for (const [, blanks = '', , box, number, words = ''] of found.map((parts) => parts!)) {
    while (open.at(-1)!.depth >= blanks.length) open.pop();
    const parent = open.at(-1)!.node;
    const node = new Node({
      type: box ? 'todo_list' : number ? 'numbered_list' : type,
      attributes: { delta: linkedText(words).toJson() },
    });
    if (node.type === 'todo_list') node.updateAttributes({ checked: box !== undefined && box !== '☐' });
    const begins = parent.children.at(-1)?.type !== node.type;
    if (begins && Number(number) > 1) node.updateAttributes({ number: Number(number) });
    parent.insert(node);
    open.push({ node, depth: blanks.length });
  }
  return [...root.children];
}
