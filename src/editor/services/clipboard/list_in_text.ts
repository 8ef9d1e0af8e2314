import type { Delta } from '~/editor/core/delta.ts';
import { Node } from '~/editor/core/node.ts';

/**
 * How people write an item in plain text, "• tea", "- tea", "☑ tea", "- [x] tea", "3. tea" or "3) tea", and what stands
 * beneath it further in.
 */
const item =
  /^(\s*)(?:(?:[*-]\s+)?([☐☑☒]|\[[ xX]?\])|([•◦▪‣])|([*–-])|(\d{1,9}|[a-z]{1,2}|[IVXLCDM]+)[.)])\s+(?=\S)/;

/**
 * The items of a list that comes as mere lines, without the signs that the list itself has. Bullets become items of the
 * `type` among which they are pasted. Null for any other lines.
 */
export function listInLines(lines: readonly Delta[], type: string, isEmptyItem: boolean): Node[] | null {
  const written = lines.filter(({ length }) => length > 0);
  const found = written.map((line) => item.exec(line.toPlainText()));
  if (!found[0] || !found.every((parts) => parts !== null)) return null;
  if (found.length === 1 && !isItemAlone(found[0], isEmptyItem)) return null;
  const root = new Node({ type: 'page' });
  const open = [{ node: root, depth: -1 }];
  for (const [index, [signs, blanks = '', box, , , number]] of found.entries()) {
    while (open.at(-1)!.depth >= blanks.length) open.pop();
    const parent = open.at(-1)!.node;
    const node = new Node({
      type: box ? 'todo_list' : number ? 'numbered_list' : type,
      attributes: { delta: written[index]!.slice(signs.length).toJson() },
    });
    if (node.type === 'todo_list') node.updateAttributes({ checked: /[☑☒x]/i.test(box ?? '') });
    const begins = parent.children.at(-1)?.type !== node.type;
    if (begins && Number(number) > 1) node.updateAttributes({ number: Number(number) });
    parent.insert(node);
    open.push({ node, depth: blanks.length });
  }
  return [...root.children];
}

/** In a single line a number may be a part of it, as in "24. December", and so may a dash: "- 5 °C". */
function isItemAlone({ input, 0: signs, 2: box, 3: bullet, 4: dash }: RegExpExecArray, isEmptyItem: boolean) {
  return (
    bullet !== undefined || (isEmptyItem && (box ?? dash) !== undefined && !/\d/.test(input[signs.length]!))
  );
}
