/*
 * Both tests concern a page that has only text and no name of its own. The first follows its first
 * words from the heading into the list and lets them become a fixed name. The second puts four
 * pages inside it and checks the question asked before it is deleted for good. Both begin with the
 * caret in a new page that reads “Milk and bread”, and reach the list by “Back”.
 */
import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { addressOf } from './address_of.ts';
import type { Phone } from './phone.ts';
import { phoneWriting } from './phone_writing.ts';
import { settled } from './settled.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneWriting();
  page = phone.page;
  await page.keyboard.type('Milk and bread');
});
afterEach(() => phone.throwAway());

/**
 * The default is looked up at each call, so it is the page of the running test.
 */
const button = (name: string, within: Page | Locator = page) =>
  within.getByRole('button', { name, exact: true });
const row = (name: string) => page.getByRole('treeitem', { name, exact: true });
const heading = (name: string) => page.getByRole('heading', { name, exact: true });

test('a page that nobody has named is called by its first words, which may become its name', async () => {
  await heading('Milk and bread').waitFor();
  await expect.poll(() => page.title()).toBe('Milk and bread');
  await button('Back').tap();
  await button('More actions', row('Milk and bread')).tap();
  await button('Rename').tap();
  // Nothing is typed in between: saving the suggested words is what turns them into the name.
  await button('Save').tap();
  await row('Milk and bread').tap();
  await page.getByRole('article').getByText('Milk and bread').tap();
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type('Eggs');
  await page.getByRole('article').getByText('Eggs').waitFor();
  await button('Back').tap();
  // The text now says “Eggs”. Had the words not become a name, the row would have changed with
  // them.
  await row('Milk and bread').waitFor();
});

test('whoever deletes a page for good is told what goes with it', async () => {
  await button('Back').tap();
  for (const kind of ['Grid', 'Board', 'Calendar', 'Document']) {
    await button('Add a page inside', row('Milk and bread')).tap();
    await button(kind).tap();
    await page.getByRole('heading', { name: kind === 'Document' ? 'Untitled' : kind }).waitFor();
    await button('Back').tap();
  }
  await row('Milk and bread').tap();
  // The address is taken now, because it is needed after the page has left the list.
  const address = await addressOf(page, 'Milk and bread');
  await button('More').tap();
  await button('Delete').tap();
  await row('Milk and bread').waitFor({ state: 'detached' });
  // Four pages lie inside: three are named and the fourth is counted.
  const question = page.getByRole('dialog', {
    name: 'Delete “Milk and bread” forever? What is inside it goes with it: “Grid”, “Board”, “Calendar”, and 1 more page.',
  });
  await button('Trash').tap();
  await button('Delete').tap();
  await question.waitFor();
  // Cancelling keeps the page in the trash, so that the same question can be asked from the page
  // itself.
  await button('Cancel').tap();

  await settled(page);
  await page.goto(address);
  await button('Delete forever').tap();
  await question.waitFor();
});
