/*
 * Walks through the home screen with its tree of pages, recent cards, favorites and trash, by
 * finger and by key. Each test gets a new phone on which the app has been opened and "Getting
 * started" is in the tree. Tests build their pages with `makePages`, act through a row's menu or
 * by dragging, and then compare `outline()`, which gives every row with its level, or the names on
 * the cards. Where something must last, they let the page settle and reload it. `refuse` makes the
 * core turn down one kind of request, to show what the person is told.
 */
import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { addressOf } from './address_of.ts';
import { Finger } from './finger.ts';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { makeCoreRefusable, refuse } from './refusing_core.ts';
import { pass, settled } from './settled.ts';

const address = inject('address');
let phone: Phone;
let page: Page;
let finger: Finger;
beforeEach(async () => {
  phone = await phoneAtHome();
  page = phone.page;
  finger = await Finger.on(page);
  await makeCoreRefusable(page);
  await page.goto(address);
  await row('Getting started').waitFor();
});
afterEach(() => phone.throwAway());

const button = (name: string, within: Page | Locator = page) =>
  within.getByRole('button', { name, exact: true });
const tree = () => page.getByRole('tree');
/**
 * Looks in the tree alone, because a page's name may also stand on a recent card.
 */
const row = (name: string) => tree().getByRole('treeitem', { name, exact: true });
const tab = (name: string) => page.getByRole('tab', { name }).tap();
const goBack = () => button('Back').tap();
const namesOf = (things: Locator) => things.evaluateAll((all) => all.map((one) => one.ariaLabel));
/**
 * Gives a card's whole text with its icon. New pages have none, so they read "Plans" where the
 * first cards begin with an emoji.
 */
const recentNames = () => page.getByRole('listitem').allTextContents();
/** The cards that a new person finds. */
const firstCards = ['👋Getting started', '🎒Packing list'];

/** The pages of the tree as "name level". */
const outline = () =>
  tree()
    .getByRole('treeitem')
    .evaluateAll((all) => all.map((one) => `${one.ariaLabel} ${one.ariaLevel}`));

async function choose(name: string, action: string): Promise<void> {
  await button('More actions', row(name)).tap();
  // The menu isn't part of the row, so its buttons are looked for in the whole page.
  await button(action).tap();
}

async function rename(name: string, newName: string): Promise<void> {
  await choose(name, 'Rename');
  await page.getByRole('textbox').fill(newName);
  await page.keyboard.press('Enter');
  // The new name must be in the tree before anyone goes on; the next page made would otherwise
  // meet a second "Untitled".
  await row(newName).waitFor();
}

/** Makes pages at the top level; the last of them comes first. */
async function makePages(...names: string[]): Promise<void> {
  // Each page is renamed before the next is made, so that "Untitled" always means one row.
  // `makePages('Three', 'Two', 'One')` gives One, Two, Three from the top, above "Getting
  // started".
  for (const name of names) {
    await button('New page').tap();
    await page.getByRole('heading', { name: 'Untitled' }).waitFor();
    await goBack();
    await rename('Untitled', name);
  }
}

test('a new page opens at once, and comes first in the tree and among the recent', async () => {
  await row('Getting started').tap();
  await page.getByRole('heading', { name: 'Getting started' }).waitFor();
  await goBack();
  await button('New page').tap();
  await page.getByRole('heading', { name: 'Untitled' }).waitFor();
  await goBack();
  await row('Untitled').waitFor();
  expect(await outline()).toEqual(['Untitled 1', 'Getting started 1']);
  await expect.poll(recentNames).toEqual(['Untitled', ...firstCards]);
});

test('a new page has its name with one tap, and the writing goes on', async () => {
  await button('New page').tap();
  // The text has the focus as soon as the page opens; no tap is needed to write.
  await page.getByRole('textbox', { name: 'Text' }).and(page.locator(':focus')).waitFor();
  await page.keyboard.type('Lemon');
  // A page without a name offers its first words in the heading. A tap on them opens the field for
  // the name.
  await page.getByRole('heading').getByRole('button', { name: 'Lemon' }).tap();
  await page.getByRole('textbox', { name: 'Rename' }).waitFor();
  await page.keyboard.type('Recipes');
  await page.keyboard.press('Enter');
  await page.getByRole('heading', { name: 'Recipes' }).waitFor();
  // Enter gives the caret back to the text, behind "Lemon", so this makes "Lemon cake".
  await page.keyboard.type(' cake');
  await page.getByRole('article').getByText('Lemon cake').waitFor();

  // Phones' keyboards send keys: none of them frames anything.
  const framed = () =>
    page.evaluate(() =>
      // A row of the tree draws its focus ring on `::before`.
      [null, '::before'].some(
        (part) => getComputedStyle(document.activeElement!, part).outlineStyle !== 'none',
      ),
    );
  // The browser's own way back, not the app's button.
  await page.goBack();
  await row('Recipes').waitFor();
  await expect.poll(recentNames).toEqual(['Recipes', ...firstCards]);
  expect(await framed()).toBe(false);
  // Only moving about with Tab brings the focus ring.
  await page.keyboard.press('Tab');
  expect(await framed()).toBe(true);
});

test('beside “More actions” nothing else answers', async () => {
  const { x, y, width, height } = (await button('More actions').boundingBox())!;
  // Taps 20 pixels to the left and to the right of the button's middle. Both must open its menu,
  // where "Duplicate" is, and not the page of the row.
  for (const beside of [-20, 20]) {
    await page.touchscreen.tap(x + width / 2 + beside, y + height / 2);
    await button('Duplicate').waitFor();
    await page.keyboard.press('Escape');
    await button('Duplicate').waitFor({ state: 'detached' });
  }
});

test('the focus passes to the neighbour of a page that goes', async () => {
  await makePages('Three', 'Two', 'One');
  await row('Two').focus();
  const focused = () => page.evaluate(() => document.activeElement?.ariaLabel);
  // The first Tab goes from the row to a control in it, the second to "More actions".
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  expect(await focused()).toBe('More actions');
  await page.keyboard.press('Enter');
  await button('Delete').press('Enter');
  await row('Two').waitFor({ state: 'detached' });
  // Three stood right below Two. Without this the focus would fall to the document and a person
  // with keys would have to start again at the top.
  await expect.poll(focused).toBe('Three');
});

test('a new name shows in the page, the tree and the recent cards', async () => {
  await makePages('Plans');
  await expect.poll(recentNames).toEqual(['Plans', ...firstCards]);
  await row('Plans').tap();
  // This menu is the one in the open page; its new name must reach the tree and the cards as well.
  await button('More').tap();
  await button('Rename').tap();
  await page.getByRole('textbox').fill('Great plans');
  await button('Save').tap();
  await page.getByRole('heading', { name: 'Great plans' }).waitFor();
  await goBack();
  await row('Great plans').waitFor();
  await expect.poll(recentNames).toEqual(['Great plans', ...firstCards]);
});

test('pages are put into each other and change places, and stay so', async () => {
  await makePages('Three', 'Two', 'One');
  // Dropped on the middle of a row, a page goes into it. One stays closed, so it has to be opened
  // before Three can be seen.
  await finger.drag(row('Three'), row('One'));
  await button('Show the pages inside', row('One')).tap();
  await row('Three').waitFor();
  expect(await outline()).toEqual(['One 1', 'Three 2', 'Two 1', 'Getting started 1']);

  // With the third argument Two lands behind "Getting started" at the same level instead of inside
  // it.
  await finger.drag(row('Two'), row('Getting started'), 15);
  const changed = ['One 1', 'Three 2', 'Getting started 1', 'Two 1'];
  await expect.poll(outline).toEqual(changed);
  // A drop on the "Trash" button deletes nothing: it puts the page last at the top level. Doing so
  // with both pages in turn leads back to the order before.
  await finger.drag(row('Getting started'), button('Trash'));
  await expect.poll(outline).toEqual(['One 1', 'Three 2', 'Two 1', 'Getting started 1']);
  await finger.drag(row('Two'), button('Trash'));
  await expect.poll(outline).toEqual(changed);

  // A page can't be put into itself or into what lies inside it.
  await finger.drag(row('One'), row('Three'));
  await finger.drag(row('One'), row('One'), 10);
  // The drags above must change nothing. The reload shows that nothing wrong was kept either, and
  // that One is still open.
  await settled(page);
  await page.reload();
  await row('Three').waitFor();
  expect(await outline()).toEqual(changed);
});

test('a person’s own picture is chosen, and stays', async () => {
  await button('Your icon').tap();
  await page.getByRole('button', { name: 'frog', exact: true }).tap();
  await expect.poll(() => button('Your icon').textContent()).toBe('🐸');
  await settled(page);
  // The picture must come from what was stored, not from what the screen still held.
  await page.reload();
  await expect.poll(() => button('Your icon').textContent()).toBe('🐸');
});

test('keys move a page, and walk through the tree', async () => {
  await makePages('Two', 'One');
  await row('One').focus();
  // Space picks One up and puts it down again. Two steps down bring it just past Two, not past
  // "Getting started" as well.
  for (const key of ['Space', 'ArrowDown', 'ArrowDown', 'Space']) {
    await page.keyboard.press(key);
    await pass(page, 100);
  }
  await expect.poll(outline).toEqual(['Two 1', 'One 1', 'Getting started 1']);
  await row('Two').focus();
  // From Two, now the first row, one step down reaches One, which Enter opens.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await page.getByRole('heading', { name: 'One' }).waitFor();
});

test('a page goes to the trash with all that is in it, and comes back to its places', async () => {
  await makePages('Three', 'Two', 'One');
  await finger.drag(row('Three'), row('Two'));
  // The swipe uncovers a button on the row itself; the next favorite is added through the menu
  // instead, so both ways are tried.
  await finger.swipe(row('Two'), -150);
  await button('Add to favorites').tap();
  await choose('One', 'Add to favorites');
  await tab('Favorites');
  await row('One').waitFor();
  // Favorites stand in the order in which they were added, not in that of the tree, where One
  // comes first.
  expect(await namesOf(tree().getByRole('treeitem'))).toEqual(['Two', 'One']);
  await tab('Home');

  await choose('Two', 'Delete');
  await row('Two').waitFor({ state: 'detached' });
  // Three lies in Two and leaves the cards together with it.
  await expect.poll(recentNames).toEqual(['One', ...firstCards]);
  await tab('Favorites');
  await expect.poll(() => namesOf(tree().getByRole('treeitem'))).toEqual(['One']);
  await tab('Home');

  await button('Trash').tap();
  // Found anew at each use, so it serves for deleting, cancelling and restoring alike.
  const trashed = page.getByRole('listitem', { name: 'Two' });
  await button('Delete', trashed).tap();
  await page.getByRole('dialog').waitFor();
  // Cancelling leaves the page in the trash, or there would be nothing to restore in the next
  // step.
  await button('Cancel').tap();
  await button('Restore', trashed).tap();
  await page.getByText('“Two” restored').waitFor();
  await page.getByText('The trash is empty').waitFor();
  await goBack();
  await button('Show the pages inside', row('Two')).tap();
  await row('Three').waitFor();
  expect(await outline()).toEqual(['One 1', 'Two 1', 'Three 2', 'Getting started 1']);
  // Restoring brings the pages back to the tree but not to the recent cards.
  await expect.poll(recentNames).toEqual(['One', ...firstCards]);
  await tab('Favorites');
  // Two is a favorite again, now behind One. Three shows with it although it was never added
  // itself.
  await expect.poll(() => namesOf(tree().getByRole('treeitem'))).toEqual(['One', 'Two', 'Three']);
});

test('a page is deleted for good only when the person is sure', async () => {
  await choose('Getting started', 'Delete');
  await button('Trash').tap();
  // This button only asks. The page goes for good with the "Delete" in the dialog.
  await button('Delete', page.getByRole('listitem', { name: 'Getting started' })).tap();
  await button('Delete', page.getByRole('dialog')).tap();
  await page.getByText('The trash is empty').waitFor();
});

test('the link to a trashed page offers to bring it back', async () => {
  await row('Getting started').tap();
  // Has to be taken while the page is open, before it goes to the trash.
  const link = await addressOf(page, 'Getting started');
  await button('More').tap();
  await button('Delete').tap();
  await row('Getting started').waitFor({ state: 'detached' });
  await settled(page);
  await page.goto(link);
  await button('Restore page').tap();
  // "More" belongs to an open page, so it shows that the page is back and not just the offer gone.
  await button('More').waitFor();
  await goBack();
  await row('Getting started').waitFor();

  // An id of this form leads home, while a plain id that no page has gets an apology. The title in
  // that address must not be shown as if there were such a page.
  await page.goto(`${address}/docs?id=${encodeURIComponent('../evil id')}`);
  await row('Getting started').waitFor();
  await page.goto(`${address}/docs?id=gone&title=Gone`);
  await page.getByText("We're sorry").waitFor();
  expect(await page.getByText('Gone').count()).toBe(0);
  // Nobody waits for what is chosen there.
  await page.goto(`${address}/emoji_picker?title=Gone`);
  await row('Getting started').waitFor();
});

// Pairs the name of a request with the act that sends it. The acts are functions because `page` is
// only set once `beforeEach` has run.
test.each([
  ['CreateView', () => button('New page').tap()],
  [
    'UpdateView',
    async () => {
      await choose('Getting started', 'Rename');
      await page.getByRole('textbox').fill('Refused');
      await page.keyboard.press('Enter');
    },
  ],
  ['ToggleFavorite', () => choose('Getting started', 'Add to favorites')],
  ['DuplicateView', () => choose('Getting started', 'Duplicate')],
  ['DeleteView', () => choose('Getting started', 'Delete')],
] as const)('when the core refuses %s, the person is told and nothing has changed', async (request, act) => {
  // Comes after the app has opened, so only what the act itself asks for is refused.
  await refuse(page, request);
  await act();
  await page.getByRole('status').getByText(/\w/).waitFor();
  expect(await outline()).toEqual(['Getting started 1']);
  await button('More actions', row('Getting started')).tap();
  // The menu still offers to add the page, so it hasn't become a favorite on the screen while the
  // core refused it.
  await button('Add to favorites').waitFor();
});

test('what the core refuses in the trash stays in the trash', async () => {
  await choose('Getting started', 'Delete');
  await button('Trash').tap();
  const trashed = page.getByRole('listitem', { name: 'Getting started' });
  await refuse(page, 'RestoreTrashItem');
  await button('Restore', trashed).tap();
  await page.getByRole('status').getByText(/\w/).waitFor();
  // The person must not be told of success beside the refusal.
  expect(await page.getByText('“Getting started” restored').count()).toBe(0);
  // With the refusal lifted, the same entry can be restored by the same button, without opening
  // the trash again.
  await refuse(page);
  await button('Restore', trashed).tap();
  await page.getByText('The trash is empty').waitFor();
});
