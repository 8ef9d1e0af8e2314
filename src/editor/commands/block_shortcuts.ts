import { attributeOf } from '~/editor/core/attributes.ts';
import type { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { dividerNode, paragraphNode } from '~/editor/core/node_builders.ts';
import { pathNext } from '~/editor/core/path.ts';
import { caretAt, isCollapsed } from '~/editor/core/selection.ts';
import { cellOf } from '../services/blocks/block_rules.ts';
import type { CharacterShortcutEvent } from '../services/keyboard/character_shortcut_event.ts';
import { type BlockContent, turnBlocks } from './turn_block.ts';

/** Signs before the caret that make the block another one. */
export type PrefixRule = {
  readonly canTurn: (node: Node) => boolean;
  /** Given the whole text before the caret. */
  readonly matches: (prefix: string, node: Node) => boolean;
  /** `rest` is the text without the prefix. */
  readonly contentOf: (prefix: string, rest: Delta) => BlockContent;
};

/** Turns the block at the caret into another one when its text begins with the right signs and the caret is behind them. */
export function convertBlockByPrefix(
  state: EditorState,
  { canTurn, matches, contentOf }: PrefixRule,
): boolean {
  const { selection } = state;
  const node = selection && isCollapsed(selection) ? state.getNodeAtPath(selection.end.path) : null;
  if (!node?.delta || !canTurn(node)) return false;
  const { path, offset } = selection!.end;
  const prefix = node.delta.toPlainText().slice(0, offset);
  if (!matches(prefix, node)) return false;
  const transaction = createTransaction(state);
  turnBlocks(state, transaction, [node], ({ delta }) => contentOf(prefix, delta!.slice(offset)));
  transaction.afterSelection = caretAt(path);
  state.apply(transaction);
  return true;
}

/** A blank typed behind the prefix makes the block one of the type. */
const onBlank = (
  key: string,
  type: string,
  matches: PrefixRule['matches'],
  attributesOf: (prefix: string) => BlockContent['attributes'] = () => ({}),
): CharacterShortcutEvent => ({
  key,
  character: ' ',
  handler: (state) =>
    convertBlockByPrefix(state, {
      canTurn: (node) => node.type !== type || type === 'heading',
      matches,
      contentOf: (prefix, rest) => ({ type, attributes: { delta: rest.toJson(), ...attributesOf(prefix) } }),
    }),
});

const is =
  (...texts: string[]) =>
  (prefix: string) =>
    texts.includes(prefix);

/** A number goes on with the list above it; where there is none, any number begins one. */
function isNextNumber(prefix: string, node: Node): boolean {
  if (!/^\d+\.$/.test(prefix)) return false;
  let items = 0;
  let first: Node | null = null;
  for (let item = node.previous; item?.type === 'numbered_list'; item = item.previous) {
    first = item;
    items++;
  }
  const start = first && attributeOf(first.attributes, 'number');
  return typeof start !== 'number' || Number.parseInt(prefix, 10) === start + items;
}

export const blockShortcuts: readonly CharacterShortcutEvent[] = [
  onBlank('format asterisk to bulleted list', 'bulleted_list', is('*')),
  onBlank('format minus to bulleted list', 'bulleted_list', is('-')),
  onBlank('format number to numbered list', 'numbered_list', isNextNumber, (prefix) => ({
    number: Number.parseInt(prefix, 10),
  })),
  onBlank('format greater to quote', 'quote', is('"', '“')),
  onBlank(
    'format sign to heading list',
    'heading',
    (prefix) => /^#{1,6}$/.test(prefix),
    (prefix) => ({ level: prefix.length }),
  ),
  ...(
    [
      ['format empty square brackets to unchecked todo list', '[]', false],
      ['format hyphen and empty square brackets to unchecked todo list', '-[]', false],
      ['format filled square brackets to checked todo list', '[x]', true],
      ['format hyphen and filled square brackets to checked todo list', '-[x]', true],
    ] as const
  ).map(([key, prefix, checked]) => onBlank(key, 'todo_list', is(prefix), () => ({ checked }))),
];

/** The last of three signs in an otherwise empty block makes it a line across the page. */
const toDivider = (key: string, character: string, ...before: string[]): CharacterShortcutEvent => ({
  key,
  character,
  handler: (state) => {
    const { selection } = state;
    const node = selection && isCollapsed(selection) ? state.getNodeAtPath(selection.end.path) : null;
    // A table cell shows a single block, and the text goes on below the line.
    if (!node || !before.includes(node.delta?.toPlainText() ?? '') || cellOf(node)) return false;
    const { path } = node;
    const transaction = createTransaction(state);
    transaction.insertNodes(path, [dividerNode(), paragraphNode(), ...node.children]);
    transaction.deleteNode(node);
    transaction.afterSelection = caretAt(pathNext(path));
    state.apply(transaction);
    return true;
  },
});

export const dividerShortcuts: readonly CharacterShortcutEvent[] = [
  toDivider('convert minuses to a divider', '-', '--', '—'),
  toDivider('convert stars to a divider', '*', '**'),
  toDivider('convert underscore to a divider', '_', '__'),
];
