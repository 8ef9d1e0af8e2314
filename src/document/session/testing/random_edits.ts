/*
 * Changes a document at random, with one to three operations in a single transaction, or with an
 * undo or redo in their place. All chance comes from the `random` passed in, so a seeded one
 * repeats the same choices on the same document.
 */
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';

/** One edit somewhere in the document: typed, formatted, made, nested, changed, deleted, undone, done again. */
export function editAtRandom(state: EditorState, random: () => number): void {
  const upTo = (limit: number) => Math.floor(random() * limit);
  const nodes: Node[] = [];
  const collect = (node: Node) => {
    for (const child of node.children) {
      nodes.push(child);
      collect(child);
    }
  };
  // The root itself isn't collected, so it is never edited or deleted.
  collect(state.document.root);
  const transaction = createTransaction(state);
  for (let edits = 1 + upTo(3); edits > 0; edits--) {
    // The list isn't renewed between the edits, so a later one may choose a node that an earlier
    // one in the same transaction deletes.
    const node = nodes[upTo(nodes.length)];
    if (!node) break;
    const length = node.delta?.length ?? 0;
    switch (upTo(8)) {
      case 0:
      case 1:
        // Both ends count as places: a text of length 5 has six.
        transaction.insertText(node, upTo(length + 1), ['a', 'né', '語'][upTo(3)]!);
        break;
      case 2:
        transaction.changeText(node, new Delta().retain(length, { bold: random() < 0.5 ? true : null }));
        break;
      case 3:
        transaction.insertNode(
          node.path,
          paragraphNode({ text: 'new', children: [new Node({ type: 'divider' })] }),
        );
        break;
      case 4:
        transaction.insertNode(
          [...node.path, 0],
          new Node({ type: 'todo_list', attributes: { delta: [], checked: random() < 0.5 } }),
        );
        break;
      case 5:
        transaction.updateNode(node, { checked: random() < 0.5, align: random() < 0.5 ? 'center' : null });
        break;
      case 6:
        transaction.deleteNode(node);
        break;
      case 7:
        state.undoManager.seal();
        if (random() < 0.6) state.undoManager.undo();
        else state.undoManager.redo();
        // The operations gathered so far are dropped, since they were meant for the document
        // before the undo.
        return;
    }
  }
  state.apply(transaction);
  if (random() < 0.5) state.undoManager.seal();
}
