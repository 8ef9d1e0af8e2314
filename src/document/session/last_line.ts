import { paragraphNode } from '~/editor/core/node_builders.ts';
import { caretAt } from '~/editor/core/selection.ts';
import type { Transaction } from '~/editor/core/transaction.ts';

/** Sees to it that a page ends with a block that one can type in. */
export function addLastLine(transaction: Transaction): void {
  const { root } = transaction.document;
  const last = root.children.at(-1);
  if (last?.delta) return;
  const selection = transaction.beforeSelection;
  transaction.insertNode([root.children.length], paragraphNode());
  transaction.afterSelection = last ? selection : caretAt([0], 0);
}
