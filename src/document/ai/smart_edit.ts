import { insertTextAtCaret } from '~/editor/commands/insert_text.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { lastWithin } from '~/editor/core/node_iterator.ts';
import { applyAsOne } from '~/editor/core/one_transaction.ts';
import { pathNext, pathParent } from '~/editor/core/path.ts';
import type { Selection } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { textDifference } from '~/editor/core/text_difference.ts';
import { standsForObject } from '~/editor/core/text_object.ts';
import { isInsert } from '~/editor/core/text_operation.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { markdownToDelta } from '~/editor/formats/markdown/read_markdown_text.ts';
import { proseToBlocks } from '~/editor/formats/markdown/read_prose.ts';
import {
  cellOf,
  isFoldedAway,
  keepsLineBreaks,
  seenInSelection,
} from '~/editor/services/blocks/block_rules.ts';
import { insertBlocks } from '~/editor/services/clipboard/insert_blocks.ts';
import { endOf } from '~/editor/services/geometry/block_edges.ts';
import { deleteSelection } from '~/editor/services/input/delete_selection.ts';
import { meantNodes, meantSelection } from '~/editor/services/input/meant_selection.ts';

/** The words of one block that are selected. */
interface SelectedWords {
  readonly node: Node;
  readonly from: number;
  readonly to: number;
  readonly text: string;
}

/** Only this leaves the device. Blocks without selected words are left out, and so is what is folded away. */
export function selectedWords(state: EditorState): readonly SelectedWords[] {
  if (!state.selection) return [];
  const { start, end } = normalized(state, state.selection);
  const [first, last] = [start, end].map(({ path }) => state.getNodeAtPath(path));
  return seenInSelection(state, { start, end }).flatMap((node) => {
    const from = node === first ? start.offset : 0;
    const to = node === last ? end.offset : (node.delta?.length ?? 0);
    const text = node.delta ? state.blockTypes.inWords(node.delta.slice(from, to)).toPlainText() : '';
    return text.trim() ? [{ node, from, to, text }] : [];
  });
}

const linesOf = (text: string): string[] => text.split(/\r\n?|\n/).filter((line) => line.trim() !== '');

/**
 * Puts the answer in the place of the selected words, and selects it. An answer with a line for each block leaves
 * the blocks what they are, and the looks of each word that stays. Another one goes below, where notes that are folded
 * away between the words would be lost with them.
 */
export function replaceSelectedWords(state: EditorState, answer: string): void {
  const lines = linesOf(answer);
  const words = selectedWords(state);
  if (lines.length === 0 || words.length === 0) return;
  state.undoManager.seal();
  if (lines.length === words.length) rewriteEach(state, words, lines);
  else if (hidesNotes(state, state.selection!)) insertBelowSelection(state, answer);
  else replaceAll(state, lines, answer);
  state.undoManager.seal();
}

/** Whether deleting the selection would also delete blocks that are folded away. */
const hidesNotes = (state: EditorState, selection: Selection): boolean =>
  meantNodes(state, meantSelection(state, selection)).some((node) => isFoldedAway(state, node));

function rewriteEach(state: EditorState, words: readonly SelectedWords[], lines: readonly string[]): void {
  const transaction = createTransaction(state);
  for (const [index, part] of words.entries()) {
    const line = readLine(part, lines[index]!);
    // From the end on, so that the places before it stay true.
    for (const stretch of stretchesOf(state, part, line.toPlainText()).reverse()) {
      rewrite(transaction, part.node, stretch);
    }
    let at = part.from;
    for (const { insert, attributes } of line.operations.filter(isInsert)) {
      if (attributes) transaction.formatText(part.node, at, insert.length, attributes);
      at += insert.length;
    }
  }
  const [first, last] = [words[0]!, words.at(-1)!];
  const growth = transaction.textOf(last.node)!.length - last.node.delta!.length;
  transaction.afterSelection = {
    start: { path: first.node.path, offset: first.from },
    end: { path: last.node.path, offset: last.to + growth },
  };
  state.apply(transaction);
}

/**
 * A line of the answer, read as Markdown when it has signs of it. Not when the selected words have such signs
 * themselves, nor beside a mention or a formula: these are one letter in the text, and more in the answer.
 */
function readLine({ from, to, text }: SelectedWords, line: string): Delta {
  const signs = /[*_~`<[\\]/;
  const isMarkdown = signs.test(line) && !signs.test(text) && text.length === to - from;
  return isMarkdown ? markdownToDelta(line) : new Delta().insert(line);
}

/** Letters of a block, and what they shall be. */
interface Stretch {
  readonly from: number;
  readonly text: string;
  readonly line: string;
}

/** What stands before, between and behind the mentions and formulas whose words are still in the line: these stay. */
function stretchesOf(
  { blockTypes }: EditorState,
  { node, from, to }: SelectedWords,
  line: string,
): Stretch[] {
  const stretches: Stretch[] = [];
  let [start, text, rest] = [from, '', line];
  for (const operation of node.delta!.slice(from, to).operations.filter(isInsert)) {
    const { insert, attributes } = operation;
    const words = standsForObject(attributes) ? blockTypes.inWords(new Delta([operation])).toPlainText() : '';
    const at = words ? rest.indexOf(words) : -1;
    if (at < 0) {
      text += insert;
      continue;
    }
    stretches.push({ from: start, text, line: rest.slice(0, at) });
    rest = rest.slice(at + words.length);
    start += text.length + insert.length;
    text = '';
  }
  return [...stretches, { from: start, text, line: rest }];
}

/** Changes only what differs. */
function rewrite(transaction: Transaction, node: Node, { from, text, line }: Stretch): void {
  let [at, inLine] = [from, 0];
  for (const { kind, length } of textDifference(text, line)) {
    if (kind === 'delete') {
      transaction.deleteText(node, at, length);
      continue;
    }
    if (kind === 'insert') transaction.insertText(node, at, line.slice(inLine, inLine + length));
    at += length;
    inLine += length;
  }
}

/** Lists, headings and the like as such, and each line of a mere text as a paragraph. */
function blocksOf(lines: readonly string[], answer: string): readonly Node[] {
  const blocks = proseToBlocks(answer);
  const isMereText = blocks.every(({ type }) => type === 'paragraph');
  return isMereText ? lines.flatMap(proseToBlocks) : blocks;
}

function replaceAll(state: EditorState, lines: readonly string[], answer: string): void {
  const { start } = normalized(state, state.selection!);
  applyAsOne(state, (trial) => {
    deleteSelection(trial);
    const node = trial.getNodeAtPath(trial.selection!.start.path)!;
    if (keepsLineBreaks(trial, node)) insertTextAtCaret(trial, lines.join('\n'));
    else insertBlocks(trial, blocksOf(lines, answer));
    trial.selection = { start, end: trial.selection!.end };
  });
}

/** Puts the answer below the selected words, and selects it. */
export function insertBelowSelection(state: EditorState, answer: string): void {
  const lines = linesOf(answer);
  const last = state.selection && state.getNodeAtPath(normalized(state, state.selection).end.path);
  if (lines.length === 0 || !last) return;
  // A table's cell holds a single block.
  const place = pathNext((cellOf(state, last)?.parent ?? last).path);
  const transaction = createTransaction(state);
  const blocks = blocksOf(lines, answer);
  const end = endOf(lastWithin(blocks.at(-1)!));
  transaction.insertNodes(place, blocks);
  transaction.afterSelection = {
    start: { path: place, offset: 0 },
    end: { ...end, path: [...pathParent(place), place.at(-1)! + blocks.length - 1, ...end.path] },
  };
  state.undoManager.seal();
  state.apply(transaction);
  state.undoManager.seal();
}
