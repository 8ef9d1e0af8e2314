import { expect, test, vi } from 'vitest';
import { selectionIn } from '~/editor/core/selection.ts';
import { currentMessage } from '~/ui_kit/message_bar/messages.ts';
import { checkEdit } from '../services/testing/check_edit.ts';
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
  ['Alt+Shift+Enter', selectionIn([0], 0, 1), ['a.org', 'b.org']],
])('%s with %j selected opens %j', (keys, selection, addresses) => {
  opened.length = 0;
  expect(checkEdit({ before, selection, edit: press(keys) })).toBe('handled');
  expect(opened).toEqual(addresses);
});

test('what is no link is not opened, and says so', () => {
  opened.length = 0;
  const trap = { type: 'paragraph', data: { delta: [link('ab', 'javascript:alert(1)')] } };
  checkEdit({ before: [trap], selection: selectionIn([0], 0, 2), edit: press('Alt+Enter') });
  expect(opened).toEqual([]);
  expect(currentMessage()?.text).toBeTruthy();
});
