/*
 * The tests type a few letters and then take the app away from the tab: by a second tab, a dying
 * worker, a frozen page or a reload. Each time the text must turn up whole wherever the work goes
 * on. Only one tab at a time has the pages, and another shows a notice until it takes them over.
 * `first` is the tab that each test starts in, and further tabs come from the same browser
 * context, so they share its storage.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { FieldType } from '../proto/generated/field_pb.ts';
import { addressOf } from './address_of.ts';
import { changeInCore, holdCoreLine, makeCoreBusy } from './core_line.ts';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

const address = inject('address');
let phone: Phone;
let first: Page;
beforeEach(async () => {
  phone = await phoneAtHome();
  first = phone.page;
  // This comes before the app is opened, so that it is in place when the app starts.
  await holdCoreLine(first);
  await first.goto(address);
});
afterEach(() => phone.throwAway());

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const openHere = (page: Page) => button(page, 'Open here').tap();
const article = (page: Page) => page.getByRole('article');
const isElsewhere = (page: Page) => page.getByText('Velquist is open elsewhere').waitFor();

/** Makes a page and puts the caret into it. Gives the page's address. */
async function newPage(): Promise<string> {
  await button(first, 'New page').tap();
  await first.getByRole('toolbar').waitFor();
  return addressOf(first, 'Untitled');
}

/** Puts the caret behind the last word. */
async function writeOn(page: Page, text: string): Promise<void> {
  // A tap sets the caret where it lands, which may be inside a word, so Control+End follows before
  // anything is typed.
  await article(page).getByText(/\w/).last().tap();
  await page.getByRole('toolbar').waitFor();
  await page.keyboard.press('Control+End');
  await page.keyboard.type(text);
}

test('two tabs hand the pages to each other, with the last letter', async () => {
  const link = await newPage();
  await first.keyboard.type('0');
  const second = await phone.context.newPage();
  await second.goto(link);
  let [here, there] = [first, second];
  let text = '0';
  // In turn 10 the text is “012345678910”, and cutting off the two digits of the turn gives
  // “0123456789”, which the other tab wrote. The tab must show that before it adds its own number.
  for (let turn = 1; turn <= 10; turn++) {
    await isElsewhere(there);
    await openHere(there);
    text += turn;
    [here, there] = [there, here];
    await article(here)
      .getByText(text.slice(0, -`${turn}`.length), { exact: true })
      .waitFor();
    await writeOn(here, `${turn}`);
  }
  expect(await article(here).innerText()).toBe(text);
});

test('a core that dies in the middle of a word takes none along, whoever goes on first', async () => {
  const link = await newPage();
  await first.keyboard.type('One');
  const second = await phone.context.newPage();
  await second.goto(link);
  await isElsewhere(second);
  // The second tab was opened last and lies in front, so the first one is brought back before it
  // is typed into.
  await first.bringToFront();
  await first.keyboard.type(' wor');
  // The worker is closed while the last letter is typed, so the “d” may come just before or just
  // after its end. It must be kept in either case.
  await Promise.all([first.workers()[0]!.evaluate(() => self.close()), first.keyboard.type('d')]);
  await first.getByText('Velquist has stopped').waitFor();
  // Nobody taps “Open here” in this tab: it goes on by itself once the other core is gone.
  await article(second).getByText('One word', { exact: true }).waitFor();
  await writeOn(second, ' more');
  await settled(second);
  await second.close();
  await button(first, 'Try again').tap();
  await article(first).getByText('One word more', { exact: true }).waitFor();
});

test('a page that the browser keeps for the way back holds no store, and is whole when it is back', async () => {
  const link = await newPage();
  const { context } = phone;
  const browser = await context.newCDPSession(first);
  // The events are dispatched by hand with `persisted` set, which is how a browser tells a page
  // that it is kept for the way back.
  const transition = (name: string) =>
    first.evaluate((name) => {
      dispatchEvent(new PageTransitionEvent(name, { persisted: true }));
    }, name);
  await first.keyboard.type('Every letter');
  // The page has to hear of it before it is frozen, as it runs no code afterwards. On the way back
  // the order is reversed.
  await transition('pagehide');
  await browser.send('Page.setWebLifecycleState', { state: 'frozen' });

  const second = await context.newPage();
  await second.goto(link);
  // The text shows without a tap on “Open here”, so the frozen tab has let go of the store.
  await article(second).getByText('Every letter', { exact: true }).waitFor();
  await writeOn(second, '!');
  await settled(second);
  await second.close();
  await browser.send('Page.setWebLifecycleState', { state: 'active' });
  await transition('pageshow');
  await article(first).getByText('Every letter!', { exact: true }).waitFor();
});

test('a word that hasn’t reached the core is kept when the page is loaded anew, wherever it was typed', async () => {
  // A page may ask before it is left with unsaved words. The reload goes on only if the question
  // is answered.
  first.on('dialog', (question) => question.accept());
  await newPage();
  // The new page itself is stored first, so that only the word typed next is still on its way.
  await settled(first);
  await makeCoreBusy(first);
  await first.keyboard.type('A word');
  await first.reload();
  await article(first).getByText('A word', { exact: true }).waitFor();

  await first.goto(address);
  const started = first.getByRole('treeitem', { name: 'Getting started' });
  await started.getByRole('button', { name: 'Add a page inside' }).tap();
  await button(first, 'Grid').tap();
  await first.getByRole('row').nth(1).getByRole('gridcell').first().tap();
  const name = first.getByRole('textbox', { name: 'Name' });
  await name.tap();
  // The reload brought a new page, so the core must be made busy again.
  await makeCoreBusy(first);
  await first.keyboard.type('In a cell');
  await first.reload();
  // The field is found without a tap, so the opened row came back along with its words.
  await expect.poll(() => name.inputValue()).toBe('In a cell');
  await button(first, 'Close').tap();

  await first.getByRole('columnheader', { name: 'Name' }).tap();
  await first.getByRole('textbox').waitFor();
  await makeCoreBusy(first);
  await first.getByRole('textbox').fill('A name');
  await first.reload();
  await first.getByRole('columnheader', { name: 'A name' }).waitFor();

  const viewId = new URL(first.url()).searchParams.get('id')!;
  await changeInCore(first, 'CreateField', { viewId, fieldType: FieldType.Number });
  await first.getByRole('row').nth(1).getByRole('gridcell').first().tap();
  const number = first.getByRole('textbox', { name: 'Number' });
  await number.tap();
  // This can't be stored as a number, yet what was typed has to outlast the reload, so that it can
  // be corrected.
  await first.keyboard.type('40-50');
  await first.keyboard.press('Enter');
  await first.getByText("This can't be read as a number.").waitFor();
  await first.reload();
  await expect.poll(() => number.inputValue()).toBe('40-50');
});
