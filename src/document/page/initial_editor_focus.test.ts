/*
 * Checks which pages open with a caret, from stored blocks to the resulting selection. No block id
 * is passed, so only the rule for blank pages is at work.
 */
import { expect, test } from 'vitest';
import { documentFromJson } from '~/editor/core/document.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { block, divider } from '~/editor/services/testing/stored_blocks.ts';
import { initialEditorFocus } from './initial_editor_focus.ts';

const line = block('paragraph', '');

// A picture or table has no text at all, which differs from empty text, so its page isn't blank.
// The last case has an empty item whose child holds words: children count, too.
test.each([
  ['empty lines', [block('heading', ''), line], caretAt([0])],
  ['words', [line, block('paragraph', 'Keys')], null],
  [
    'a picture and the line below it',
    [{ type: 'image', data: { url: 'https://example.org/a.png' } }, line],
    null,
  ],
  ['a table and the line below it', [{ type: 'grid', data: { view_id: 'a' } }, line], null],
  ['a line above a divider', [line, divider], null],
  ['words beneath an empty item', [block('todo_list', '', block('paragraph', 'Keys'))], null],
])('a page of %s opens with the caret at %s', (_, children, caret) => {
  expect(initialEditorFocus(documentFromJson({ document: { type: 'page', children } }))).toEqual(caret);
});
