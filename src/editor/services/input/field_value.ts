import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { pathEquals } from '~/editor/core/path.ts';
import { standsForObject } from '~/editor/core/text_object.ts';
import { isInsert } from '~/editor/core/text_operation.ts';
import { cellOf } from '../blocks/block_rules.ts';
import { meantSelection } from './meant_selection.ts';

/** What the hidden text field holds, and what is selected in it. */
export type FieldValue = { readonly text: string; readonly start: number; readonly end: number };

/** A stretch between two offsets of a block's text. */
export type FieldSelection = { readonly start: number; readonly end: number };

/** A change to a block's text: what now stands in place of a stretch of it. */
export type TextEdit = FieldSelection & { readonly text: string };

/**
 * One blank stands before the text: without it there would be nothing to delete at a block's start, and
 * the soft keyboard wouldn't report its Backspace.
 */
const blank = ' ';

const holding = (text: string, start: number, end = start): FieldValue => ({
  // A field reads any other line end as a line feed; the text must keep its length.
  text: blank + text.replaceAll('\r', '\n'),
  start: blank.length + Math.min(start, text.length),
  end: blank.length + Math.min(end, text.length),
});

export const fieldTextOf = (node: Node): string => holding(lettersOf(node), 0).text;

/** What stands for a mention is no word, and never read out as one. */
const lettersOf = (node: Node | null): string =>
  node?.delta?.operations
    .filter(isInsert)
    .map(({ insert, attributes }) => (standsForObject(attributes) ? '\ufffc'.repeat(insert.length) : insert))
    .join('') ?? '';

/** What is selected in the field, as offsets of the block's text. */
export const selectionOf = ({ start, end }: FieldValue): FieldSelection => ({
  start: Math.max(0, start - blank.length),
  end: Math.max(0, end - blank.length),
});

/**
 * The text of the block under the caret. For a selection over several blocks it is the text as it will be
 * once the selection is gone, with the caret at the joint. Texts of two cells are never joined.
 */
export function fieldValueOf(state: EditorState): FieldValue {
  if (!state.selection) return holding('', 0);
  const { start, end } = meantSelection(state, state.selection);
  const textAt = (path: typeof start.path) => lettersOf(state.getNodeAtPath(path));
  const first = textAt(start.path);
  if (pathEquals(start.path, end.path)) return holding(first, start.offset, end.offset);
  const before = first.slice(0, start.offset);
  const [startCell, endCell] = [start, end].map(({ path }) => {
    const node = state.getNodeAtPath(path);
    return node && cellOf(state, node);
  });
  const behind = startCell === endCell ? textAt(end.path).slice(end.offset) : '';
  return holding(before + behind, before.length);
}

/**
 * What has happened to the block's text when the field holds another one. Usually the caret stands behind
 * what was typed, which tells which of two equal letters is the new one. An edit of nothing is what remains
 * of a Backspace at the block's start.
 */
export function textEditBetween(before: string, { text: after, end: caret }: FieldValue): TextEdit {
  const growth = after.length - before.length;
  let end = before.length;
  // In long code most of it is passed over in steps.
  const isSame = (from: number, to: number) =>
    before.slice(from, to) === after.slice(from + growth, to + growth);
  while (end - step > Math.max(0, caret - growth) && isSame(end - step, end)) end -= step;
  while (end > Math.max(0, caret - growth) && before[end - 1] === after[end + growth - 1]) end--;
  let start = 0;
  while (start < caret - Math.max(0, growth) && before[start] === after[start]) start++;
  while (start < Math.min(end, end + growth) && before[start] === after[start]) start++;
  while (start < Math.min(end, end + growth) && before[end - 1] === after[end + growth - 1]) end--;
  // Two emoji may have one half in common. Half a character can't be stored.
  if (splitsCharacter(before, start) || splitsCharacter(after, start)) start--;
  if (splitsCharacter(before, end) || splitsCharacter(after, end + growth)) end++;
  return {
    start: Math.max(0, start - blank.length),
    end: Math.max(0, end - blank.length),
    text: after.slice(start, end + growth),
  };
}

const step = 500;

/** Where the word that is being composed stands in the block's text. The caret is at its end, or within it. */
export function composedStretch({ text, end: caret }: FieldValue, word: string): FieldSelection | null {
  const behind = caret - word.length;
  const start = behind >= 0 && text.startsWith(word, behind) ? behind : text.lastIndexOf(word, caret);
  return word && start >= 0 ? selectionOf({ text, start, end: start + word.length }) : null;
}

/** The edit of one field text as it must be made to another one, into which it has turned meanwhile. */
export function movedEdit(edit: TextEdit, from: string, to: string): TextEdit {
  const { start, end, text } = textEditBetween(from, { text: to, start: to.length, end: to.length });
  const moved = (offset: number) => {
    if (offset <= start) return offset;
    return offset >= end ? offset + text.length - (end - start) : start + text.length;
  };
  return { ...edit, start: moved(edit.start), end: moved(edit.end) };
}

const splitsCharacter = (text: string, offset: number): boolean =>
  offset > 0 && (text.codePointAt(offset - 1) ?? 0) > 0xffff;
