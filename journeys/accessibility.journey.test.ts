/*
 * Walks through the app in a browser to see whether people can use it who depend on contrast,
 * zoom, keys or simple taps. The first two tests gather the obstacles of many screens in light and
 * dark; the others try out one need each. Within a test every step starts from the screen that the
 * last one left, so steps can't be reordered or dropped on their own.
 */
import type { Locator, Page } from 'playwright-core';
import { afterEach, expect, inject, test } from 'vitest';
import { obstacles } from './obstacles.ts';
import { Phone, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

/**
 * Shared with the hook below, which throws away whatever it holds. A test therefore assigns it
 * before it does anything else.
 */
let phone: Phone;
afterEach(() => phone.throwAway());

/** Looks at one screen after the other, and remembers what is in the way there. */
function walk(page: Page) {
  // Only screens with obstacles get an entry, so an empty object at the end means that nothing was
  // in the way. As the check comes last, a failure lists all such screens at once. Names of
  // screens must differ within a walk, or a later one replaces an earlier one.
  const found: Record<string, string[]> = {};
  return {
    found,
    // Exact, because "More" would otherwise match "More actions" too.
    button: (name: string, within: Page | Locator = page) =>
      within.getByRole('button', { name, exact: true }),
    look: async (screen: string) => {
      const here = await obstacles(page);
      if (here.length > 0) found[screen] = here;
    },
    // Waits until the dialog has left the document, so that the next look or tap doesn't meet one
    // that is still closing.
    close: async () => {
      await page.keyboard.press('Escape');
      await page.getByRole('dialog').waitFor({ state: 'detached' });
    },
  };
}

test.each(['light', 'dark'] as const)('everybody gets through the %s screens', async (colorScheme) => {
  phone = await Phone.unpack({ colorScheme });
  const { page } = phone;
  const { button, look, close, found } = walk(page);
  await page.goto(inject('address'));
  await button('Start without an account').waitFor();
  await look('sign-in');
  await button('Start without an account').tap();
  await button('New page').tap();
  // Typed keys go to whatever has the focus, so the text box must have it before the typing
  // starts.
  await page.getByRole('textbox', { name: 'Text' }).and(page.locator(':focus')).waitFor();
  await page.keyboard.type('Label the lamp crates');
  await look('document');
  await button('Text style').tap();
  await look('text style');
  // What was typed into the page has become its name by now, and the heading shows it as a button.
  await page.getByRole('heading').getByRole('button', { name: 'Label the lamp crates' }).tap();
  await look('new name');
  await close();
  await button('More').tap();
  await look('actions');
  await close();
  await button('Back').tap();
  await button('Show the pages inside').first().tap();
  await look('home');
  await button('Add a page inside').first().tap();
  await look('new page');
  await button('Grid').tap();
  await page.getByRole('grid').waitFor();
  await look('table');
  await button('Properties').tap();
  await look('properties');
  await close();
  await page.getByRole('columnheader', { name: 'Status' }).tap();
  await look('field');
  await button('Edit property').tap();
  await look('all of a field');
  await button('Property type').tap();
  await look('types of fields');
  // The field becomes one of numbers here, which is what brings up the button for the number
  // format.
  await button('Numbers').tap();
  await button('Number format').tap();
  await look('formats of numbers');
  await close();
  await button('Back').tap();
  await close();
  await button('Back').tap();
  // Deletes a page so that the trash has something to show. The question that follows there is
  // answered with Cancel.
  await button('More actions').first().tap();
  await button('Delete').tap();
  await button('Trash').tap();
  await look('trash');
  await button('Delete').tap();
  await look('question');
  await button('Cancel').tap();
  await button('Back').tap();
  await page.getByRole('tab', { name: 'Favorites' }).tap();
  await look('favorites');
  await page.getByRole('tab', { name: 'Notifications' }).tap();
  await look('notifications');
  expect(found).toEqual({});
});

test.each(['light', 'dark'] as const)(
  'everybody gets through %s rows, boards and calendars',
  async (colorScheme) => {
    phone = await phoneAtHome({ colorScheme });
    const { page } = phone;
    const { button, look, close, found } = walk(page);
    await page.goto(inject('address'));
    await button('Add a page inside').first().tap();
    await button('Board').tap();
    await button('New card').first().tap();
    await page.getByRole('textbox', { name: 'Name' }).waitFor();
    await page.keyboard.type('Order desk lamps');
    await look('row');
    // Status and Date both have a button "Empty", so it is looked for within its group.
    await button('Empty', page.getByRole('group', { name: 'Status' })).tap();
    await look('options');
    await close();
    await button('Empty', page.getByRole('group', { name: 'Date' })).tap();
    await look('date');
    await close();
    await button('Close').tap();
    await look('board');
    await button('Group').first().tap();
    await look('group');
    await button('Hide').tap();
    await button('Hidden groups').waitFor();
    await look('hidden group');
    await button('Back').tap();
    await button('Add a page inside').first().tap();
    await button('Calendar').tap();
    await button('Next month').waitFor();
    await look('calendar');
    await page.locator('[aria-current="date"]:not([data-aside])').tap();
    await page.getByText('Nothing planned').waitFor();
    await look('day');
    expect(found).toEqual({});
  },
);

test('where the system has colours of its own, what is chosen can be told from what isn’t', async () => {
  phone = await phoneAtHome({ forcedColors: 'active' });
  const { page } = phone;
  await page.goto(inject('address'));
  const groundOf = (name: string) =>
    page.getByRole('tab', { name }).evaluate((tab) => getComputedStyle(tab).backgroundColor);
  // Home is the open tab. With forced colours the browser puts system colours in place of the
  // page's own, so a tint alone could vanish and leave both tabs with the same ground.
  await expect.poll(async () => (await groundOf('Home')) !== (await groundOf('Favorites'))).toBe(true);
});

test('on a page zoomed to 400 % the rows of a table have nearly all the room', async () => {
  // A window of 1280 by 800 has 320 by 200 CSS pixels left at 400 %. The viewport stands after the
  // spread, so it replaces the one of the wide window.
  phone = await phoneAtHome({ ...wideWindow, viewport: { width: 320, height: 200 } });
  const { page } = phone;
  await page.goto(inject('address'));
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await button('Add a page inside').first().click();
  await button('Grid').click();
  await page.getByRole('grid').waitFor();
  await settled(page);
  // The wheel scrolls what lies under the pointer, so the pointer has to be over the table first.
  await page.mouse.move(160, 150);
  await page.mouse.wheel(0, 110);
  // Asks at each of the 200 lines of pixels which element is on top, 60 from the left, and counts
  // those in the table's body. Rows covered by a bar or a header don't count. The test passes from
  // 111 lines on.
  const linesOfRows = () =>
    page.evaluate(
      () =>
        Array.from({ length: innerHeight }, (_, line) => document.elementFromPoint(60, line)).filter(
          (element) => element?.closest('tbody'),
        ).length,
    );
  await expect.poll(linesOfRows).toBeGreaterThan(110);
});

test.each([
  ['a phone', {}],
  ['a computer', wideWindow],
])('on %s a page with a list, a picture and a table is written with keys alone', async (_, device) => {
  phone = await phoneAtHome(device);
  const { page } = phone;
  const press = (key: string) => page.keyboard.press(key);
  // Takes the text where the label is missing or empty.
  const focused = () =>
    page.evaluate(() => document.activeElement!.ariaLabel || document.activeElement!.textContent);
  // Presses nothing if the focus is already there. A name that the key never reaches keeps the
  // loop going until the test runs out of time, so arriving is itself part of the test.
  const walkTo = async (name: string, key = 'Tab') => {
    while ((await focused())?.trim() !== name) await press(key);
  };
  const text = (name: string) => page.getByRole('textbox', { name, exact: true }).and(page.locator(':focus'));
  // Alt+F10 takes the focus from the text to the toolbar, where arrow keys lead from button to
  // button. In the dialog it is Tab again.
  const add = async (tile: string) => {
    await press('Alt+F10');
    await walkTo('Add', 'ArrowRight');
    await press('Enter');
    await page.getByRole('dialog', { name: 'Add' }).waitFor();
    await walkTo(tile);
    await press('Enter');
  };
  await page.goto(inject('address'));
  await page.getByRole('treeitem', { name: 'Getting started' }).waitFor();
  await walkTo('New page');
  await press('Enter');
  await text('Text').waitFor();
  await settled(page);
  await page.keyboard.type('## Party');
  await press('Enter');
  await page.keyboard.type('- Lemons');
  await text('Text, Bulleted list').waitFor();
  await press('Enter');
  await page.keyboard.type('Mint');
  // The first Enter begins a third item, and the second, on that empty item, ends the list.
  await press('Enter');
  await press('Enter');
  await text('Text').waitFor();
  await add('Image');
  // Starts to wait before the key that opens the chooser is pressed, since the event could
  // otherwise be over before anybody listens.
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('dialog', { name: 'Image' }).waitFor();
  await walkTo('Choose an image');
  await press('Enter');
  await (await chooser).setFiles('public/icons/192.png');
  await page.getByRole('article').getByRole('img', { name: 'Image' }).waitFor();
  await text('Text').waitFor();
  await add('Simple table');
  await text('Text, Row 1, column 1').waitFor();
  await page.keyboard.type('Who');
  await press('Tab');
  await text('Text, Row 1, column 2').waitFor();
  await page.keyboard.type('What');
  const read = await page.getByRole('article').ariaSnapshot();
  // Lines for buttons, separators and sliders are taken out, which leaves what the page says. The
  // heading and the list show that "## " and "- " were understood as typed. The expected text ends
  // with the first row, so cells and further rows may follow.
  expect(read.replace(/^ *- (button|separator|slider).*\n?/gm, '')).toContain(`\
  - heading "Party" [level=2]
  - list:
    - listitem:
      - img "•"
      - text: Lemons
    - listitem:
      - img "•"
      - text: Mint
  - img "Image"
  - table "Table":
    - rowgroup:
      - row "Who What":`);
});

test('whoever can’t hold and drag puts pages, fields, columns and cards in order by taps', async () => {
  phone = await phoneAtHome();
  const { page } = phone;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const place = () => page.getByRole('dialog', { name: 'Move' }).getByRole('status').textContent();
  // They lie beneath the sheet.
  const pages = () =>
    page
      .getByRole('treeitem', { includeHidden: true })
      .evaluateAll((items) => items.map((item) => item.ariaLabel));
  // Polls, because the status changes only after the move is done.
  const step = async (name: string, told: string) => {
    await button(name).tap();
    await expect.poll(place).toContain(told);
  };
  // True if the lower edge of the row is no deeper than the upper edge of the sheet: a row at 300
  // with a height of 40 is in sight above a sheet at 340, but not above one at 339.
  const isInSight = async (name: string) => {
    const row = await page.getByRole('treeitem', { name, includeHidden: true }).boundingBox();
    const sheet = await page.getByRole('dialog', { name: 'Move' }).boundingBox();
    return row!.y + row!.height <= sheet!.y;
  };
  const close = async () => {
    await button('Close').last().tap();
    await page.getByRole('dialog', { name: 'Move' }).waitFor({ state: 'detached' });
  };
  await page.goto(inject('address'));
  await button('New page').tap();
  await page.getByRole('textbox', { name: 'Text' }).and(page.locator(':focus')).waitFor();
  await button('Back').tap();
  await page.getByRole('treeitem', { name: 'Untitled' }).getByRole('button', { name: 'More actions' }).tap();
  await step('Move', '1 of 2');
  await step('Later', '2 of 2');
  await button('Into another page').tap();
  await page.getByRole('dialog', { name: 'Into another page' }).getByText('Getting started').tap();
  // "Getting started" unfolds to show the page that was moved into it.
  await expect.poll(place).toContain('2 of 2');
  // The status read "2 of 2" before this move as well, so it is the list that shows that the page
  // has arrived.
  await expect.poll(pages).toEqual(['Getting started', 'Packing list', 'Untitled']);
  await expect.poll(() => isInSight('Untitled')).toBe(true);
  // Puts "Untitled" before "Packing list", so that the next move changes the list. From the last
  // place inside, the way to the top level would leave the same order of names.
  await button('Earlier').tap();
  await expect.poll(pages).toEqual(['Getting started', 'Untitled', 'Packing list']);
  await step('To the top level', '2 of 2');
  await expect.poll(pages).toEqual(['Getting started', 'Packing list', 'Untitled']);
  await close();

  await button('Add a page inside').first().tap();
  await button('Board').tap();
  await button('Group').first().tap();
  await step('Move', 'Ungrouped is now at place 1');
  await step('Later', '2 of 4');
  await close();
  for (const name of ['Ada', 'Ben']) {
    await button('New card').first().tap();
    await page.getByRole('textbox', { name: 'Name' }).waitFor();
    await page.keyboard.type(name);
    // Ben's card stays open, as the move below starts from its own "More".
    if (name === 'Ada') await button('Close').tap();
  }
  await button('More').last().tap();
  await step('Move', 'Ben is now at place 1 of 2');
  await step('Later', '2 of 2');
});
