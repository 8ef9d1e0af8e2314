/*
 * Describes the toggle list to the editor: a heading that can fold away the blocks beneath it,
 * with `collapsed` as the attribute for the fold. Most of the code decides what Enter does. In an
 * open list the text behind the caret moves into a new first child, in a folded one into a new
 * list after it. Each case gathers its changes in one transaction that also sets the caret, and
 * returns true once the key is dealt with.
 */
import { convertToParagraphCommand } from '~/editor/commands/delete_commands.ts';
import type { Caret } from '~/editor/core/caret.ts';
import type { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { element } from '~/editor/core/html_node.ts';
import { Node } from '~/editor/core/node.ts';
import { isEmptyLine, paragraphNode } from '~/editor/core/node_builders.ts';
import { pathNext } from '~/editor/core/path.ts';
import { caretAt } from '~/editor/core/selection.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { isFolded } from '~/editor/services/blocks/block_rules.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const toggleList: DocumentBlockType = {
  type: 'toggle_list',
  hasText: true,
  takesChildren: true,
  isIndentable: true,
  isListItem: true,
  foldedBy: 'collapsed',
  fromSigns: (signs) => (signs === '> ' ? { collapsed: false } : null),
  enter: (state, caret) => {
    const { node, offset } = caret;
    // Returning false leaves Enter to others. Splitting here would carry the whole heading away
    // from what the list holds.
    if (offset === 0 && node.delta?.length) return false;
    return (isFolded(state, node) ? beginAnother : insertChild)(state, caret);
  },
  backspaceMakesParagraph: true,
  markdownSign: () => '- ',
  plainSign: () => '•',
  // Children go inside the same list item as the heading, and the fold plays no part here.
  toHtml: (text, beneath) => [element('ul', [element('li', [...text, ...beneath])])],
  tiles: [
    {
      label: 'editor.toggleListShortForm',
      icon: '16x/m_add_block_toggle',
      keywords: ['toggle list', 'collapsed list'],
      color: 'pink',
      attributes: { collapsed: false },
    },
  ],
};

/** In an open list, the text behind the caret becomes the first line of what it holds. */
function insertChild(state: EditorState, { node, offset }: Caret): boolean {
  // Index 0 is ahead of the children already there, so the cut text still follows directly on the
  // heading.
  const place = [...node.path, 0];
  const transaction = createTransaction(state);
  transaction.insertNode(place, paragraphNode({ delta: cutBehind(transaction, node, offset) }));
  transaction.afterSelection = caretAt(place);
  state.apply(transaction);
  return true;
}

/** What is folded away stays with the first half of the heading. */
function beginAnother(state: EditorState, { node, offset }: Caret): boolean {
  // An empty heading ends the list instead. The command is given no node and finds its block
  // through the state.
  if (node.delta?.length === 0) return convertToParagraphCommand.execute(state) === 'handled';
  const transaction = createTransaction(state);
  // The new list is made folded as well, so Enter behind its heading begins yet another list and
  // not a child.
  const delta = cutBehind(transaction, node, offset).toJson();
  const another = new Node({ type: toggleList.type, attributes: { delta, collapsed: true } });
  // An empty line that already follows serves to go on with; otherwise one is added.
  transaction.insertNodes(
    pathNext(node.path),
    isEmptyLine(node.next) ? [another] : [another, paragraphNode()],
  );
  transaction.afterSelection = caretAt(pathNext(node.path));
  state.apply(transaction);
  return true;
}

/**
 * Needs a node with a delta. For `abcd` and offset 2 it deletes two letters within the transaction
 * and returns `cd`; at the end of the text it deletes nothing and returns an empty delta.
 */
function cutBehind(transaction: Transaction, node: Node, offset: number): Delta {
  const text = node.delta!;
  if (offset < text.length) transaction.deleteText(node, offset, text.length - offset);
  return text.slice(offset);
}
