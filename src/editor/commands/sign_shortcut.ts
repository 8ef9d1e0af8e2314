import type { Attributes } from '~/editor/core/attributes.ts';
import type { BlockType } from '~/editor/core/block_type.ts';
import { type Caret, caretIn } from '~/editor/core/caret.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { pathNext } from '~/editor/core/path.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { cellOf } from '../services/blocks/block_rules.ts';
import { begunUnseen } from '../services/input/typing.ts';
import type { CharacterShortcutEvent } from '../services/keyboard/character_shortcut_event.ts';
import { turnBlocks } from './turn_block.ts';
import { applyStep, writeSign } from './typed_sign.ts';

/** Signs at a line's start make it another block, as the records of the blocks say. */
export const signShortcut: CharacterShortcutEvent = {
  key: 'format signs to blocks',
  handler: (state, character) => {
    // Letters and digits are left out first, so that typing words stays fast.
    const caret = /[\p{Letter}\p{Number}]/u.test(character) ? null : caretIn(state);
    const text = caret?.node.delta?.toPlainText();
    if (!caret || text === undefined) return false;
    if (character === '_' && text === '' && writeLine(state, caret.node)) return true;
    if (writeRow(state, caret, text.slice(0, caret.offset) + character)) return true;
    for (const type of state.blockTypes.all) {
      // What a block is already, and was when somebody began to write there, signs don't make of it again: they are text.
      const isSame = type.type === caret.node.type && !type.variedBy && !begunUnseen.has(caret.node);
      if (!type.fromSigns || isSame) continue;
      // A block without text takes the place of the whole line.
      const signs = (type.hasText ? text.slice(0, caret.offset) : text) + character;
      const attributes = type.fromSigns(signs, caret.node);
      if (attributes) return (type.hasText ? turnLine : replaceLine)(state, caret, signs, type, attributes);
    }
    return false;
  },
};

function turnLine(
  state: EditorState,
  caret: Caret,
  signs: string,
  { type }: BlockType,
  attributes: Attributes,
): boolean {
  const { node, offset } = caret;
  const { path } = node;
  writeSign(state, caret, signs.at(-1)!);
  applyStep(state, (transaction) => {
    turnBlocks(state, transaction, [node], ({ delta }) => ({
      type,
      attributes: { delta: delta!.slice(offset + 1).toJson(), ...attributes },
    }));
    transaction.afterSelection = caretAt(path);
  });
  madeBy.set(state.getNodeAtPath(path)!, signs);
  return true;
}

/** The text goes on below the new block. */
function replaceLine(
  state: EditorState,
  caret: Caret,
  signs: string,
  { type }: BlockType,
  attributes: Attributes,
): boolean {
  const { node } = caret;
  // A table cell mostly holds a single block.
  if (cellOf(state, node)) return false;
  const { path } = node;
  const below = paragraphNode();
  if (node.children.length === 0) below.extraInfo = { [madeBelow]: type };
  writeSign(state, caret, signs.at(-1)!);
  applyStep(state, (transaction) => {
    transaction.insertNodes(path, [new Node({ type, attributes }), below, ...node.children]);
    transaction.deleteNode(node);
    transaction.afterSelection = caretAt(pathNext(path));
  });
  return true;
}

/** The signs that have made these blocks what they are. */
const madeBy = new WeakMap<Node, string>();

/** The same signs once more, with nothing between them, are a row to look at, such as "* * *" between two scenes. */
function writeRow(state: EditorState, { node, offset }: Caret, signs: string): boolean {
  const isRow = madeBy.get(node) === signs && node.version < signs.length;
  if (!isRow) return false;
  const { path } = node;
  const transaction = createTransaction(state);
  turnBlocks(state, transaction, [node], ({ delta }) => ({
    type: 'paragraph',
    attributes: {
      delta: new Delta()
        .insert(signs + signs)
        .concat(delta!.slice(offset))
        .toJson(),
    },
  }));
  transaction.afterSelection = caretAt(path, 2 * signs.length);
  state.apply(transaction);
  return true;
}

const madeBelow = 'madeBelow';

/** When a fourth underscore follows the three that have made a divider, a line of four takes its place. */
function writeLine(state: EditorState, node: Node): boolean {
  const above = node.previous;
  if (!above || node.extraInfo?.[madeBelow] !== above.type) return false;
  const { path } = above;
  const transaction = createTransaction(state);
  transaction.insertText(node, 0, '____');
  transaction.deleteNode(above);
  transaction.afterSelection = caretAt(path, 4);
  state.apply(transaction);
  return true;
}
