import { expect, test, vi } from 'vitest';
import { caretAt, selectionIn } from '~/editor/core/selection.ts';
import { currentMessage, dismissMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { checkEdit, editorWith } from '../services/testing/check_edit.ts';
import { type LinkContent, linkAround, updateLinkAtSelection } from './link_commands.ts';
import { press } from './testing/press_key.ts';

const opened = vi.hoisted((): string[] => []);
vi.mock('~/platform/links.ts', async (original) => {
  const links = await original<typeof import('~/platform/links.ts')>();
  return { ...links, openLink: (text: string) => links.toOpenableAddress(text) && opened.push(text) };
});

const link = (insert: string, href: string) => ({ insert, attributes: { href } });
const before = [
  {
    type: 'paragraph',
    data: { delta: [link('ab', 'a.org'), { insert: ' ' }, link('c', 'b.org'), link('d', 'a.org')] },
  },
];

test.each([
  ['Alt+Enter', selectionIn([0], 0, 2), ['a.org']],
  ['Alt+Enter', selectionIn([0], 0, 3), []],
])('%s with %j selected opens %j', (keys, selection, addresses) => {
  opened.length = 0;
  expect(checkEdit({ before, selection, edit: press(keys) })).toBe('handled');
  expect(opened).toEqual(addresses);
});

test('of several links only the first opens, as browsers have it, and people are told', () => {
  opened.length = 0;
  checkEdit({ before, selection: selectionIn([0], 0, 1), edit: press('Alt+Shift+Enter') });
  expect(opened).toEqual(['a.org']);
  const told = currentMessage();
  expect(told?.text).toBe(t('editor.onlyFirstLinkOpened'));
  dismissMessage(told!);
});

test('what is no link is not opened, and says so', () => {
  opened.length = 0;
  const trap = { type: 'paragraph', data: { delta: [link('ab', 'javascript:alert(1)')] } };
  checkEdit({ before: [trap], selection: selectionIn([0], 0, 2), edit: press('Alt+Enter') });
  expect(opened).toEqual([]);
  expect(currentMessage()?.text).toBeTruthy();
});

test.each([
  [1, selectionIn([0], 0, 2)],
  [2, null],
  [3, selectionIn([0], 3, 4)],
  [5, null],
])('the letter behind %i belongs to the link %j', (offset, found) => {
  expect(linkAround(editorWith(before).getNodeAtPath([0])!, offset)).toEqual(found);
});

const bold = { bold: true };
test.each<[string, LinkContent, object[], number]>([
  [
    'new words keep their look',
    { text: 'xyz', href: 'c.org' },
    [{ insert: 'xyz', attributes: { ...bold, href: 'c.org' } }],
    3,
  ],
  [
    'without words the address shows',
    { text: ' ', href: 'c.org' },
    [{ insert: 'c.org', attributes: { ...bold, href: 'c.org' } }],
    5,
  ],
  ['without an address the words stay', { text: 'ab', href: '' }, [{ insert: 'ab', attributes: bold }], 2],
])('%s', (_, content, after, caret) => {
  const line = (...delta: object[]) => [{ type: 'paragraph', data: { delta: [...delta, { insert: ' c' }] } }];
  const selection = selectionIn([0], 0, 2);
  checkEdit({
    before: line({ insert: 'ab', attributes: { ...bold, href: 'a.org' } }),
    selection,
    edit: (state) => updateLinkAtSelection(state, selection, content),
    after: line(...after),
    selectionAfter: caretAt([0], caret),
  });
});
