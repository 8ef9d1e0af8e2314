import type { Delta } from '~/editor/core/delta.ts';
import { Node } from '~/editor/core/node.ts';
import type { CopiedBlocks } from '~/editor/formats/copied_blocks.ts';
import { readItem, type WrittenItem } from '~/editor/formats/list_signs.ts';

/**
 * Reads lines of plain text as the items of a list, without their signs. Those with bullets get the `type` of the list
 * that they are pasted into. Null when not all lines are items.
 */
export function listInLines(lines: readonly Delta[], type: string, isEmptyItem: boolean): Node[] | null {
  const written = lines.filter(({ length }) => length > 0);
  const items = written.map((line) => readItem(line.toPlainText())).filter((found) => found !== null);
  if (!items[0] || items.length < written.length) return null;
  if (items.length === 1 && !isItemAlone(items[0], written[0]!, isEmptyItem)) return null;
  const root = new Node({ type: 'page' });
  const open = [{ node: root, depth: -1 }];
  const numbers = new Map<Node, number>();
  for (const [index, { signs, depth, kind, isDone, numberAfter }] of items.entries()) {
    while (open.at(-1)!.depth >= depth) open.pop();
    const parent = open.at(-1)!.node;
    const node = new Node({
      type: kind === 'task' ? 'todo_list' : kind === 'number' ? 'numbered_list' : type,
      attributes: { delta: written[index]!.slice(signs.length).toJson() },
    });
    if (node.type === 'todo_list') node.updateAttributes({ checked: isDone });
    const before = parent.children.at(-1);
    const begins = before?.type !== node.type;
    // Here a list counts on from its first item.
    const number = numberAfter(begins ? undefined : numbers.get(before));
    if (number === null) return null;
    numbers.set(node, number);
    if (begins && number > 1) node.updateAttributes({ number });
    parent.insert(node);
    open.push({ node, depth });
  }
  return [...root.children];
}

/** A single line needs a bullet to be an item. Any other sign may belong to its words, but not in an empty item. */
const isItemAlone = ({ kind, signs }: WrittenItem, line: Delta, isEmptyItem: boolean): boolean =>
  kind === 'bullet' ||
  (isEmptyItem && kind !== 'number' && !/^\d/.test(line.toPlainText().slice(signs.length)));

/**
 * Turns copied bullets into tasks, to be pasted into an empty task. Null when anything else was copied. An open end
 * without a letter is only the line break beside the bullets.
 */
export function bulletsAsTasks({ blocks, openEnds }: CopiedBlocks): Node[] | null {
  const isBullet = ({ type, children }: Node): boolean =>
    type === 'bulleted_list' && children.every(isBullet);
  const isBreak = ({ delta }: Node, index: number): boolean =>
    delta?.length === 0 &&
    !!((openEnds?.start && index === 0) || (openEnds?.end && index === blocks.length - 1));
  const asTask = (node: Node): Node => {
    const attributes = { ...node.attributes, checked: false };
    return node.copyWith({ type: 'todo_list', attributes, children: node.children.map(asTask) });
  };
  const isList =
    blocks.some(isBullet) && blocks.every((block, index) => isBullet(block) || isBreak(block, index));
  return isList ? blocks.map((block) => (isBullet(block) ? asTask(block) : block)) : null;
}
