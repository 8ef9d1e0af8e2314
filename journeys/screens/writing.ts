/*
 * Writes in new pages and stops at what the editor shows: blocks, menus, sheets, tables, the trash
 * and refusals. Each exported walk is a chapter of its own that starts from the first start with
 * beginPage, which leaves the caret in an empty text. From there content is pasted as blocks or
 * typed at the caret, so the caret's place matters from step to step. Between steps the walks wait
 * for the page to settle, or for the one element that proves the last step done.
 */
import type { Locator } from 'playwright-core';
import { pasteBlocks } from '../paste_blocks.ts';
import { makeCoreRefusable, refuse } from '../refusing_core.ts';
import { settled } from '../settled.ts';
import { blockOf, everyBlock, serveWeb, textOf } from './every_block.ts';
import { samplesIn } from './samples.ts';
import type { Visit } from './visit.ts';

/** From the first start into a new page, in which the caret stands. */
async function beginPage(visit: Visit): Promise<void> {
  await serveWeb(visit.page);
  await visit.start();
  await visit.press(visit.words.pageTree.newPage);
  const text = visit.page.getByRole('textbox', { name: visit.words.editor.text, exact: true });
  // Waits for the focus and not just for the text box: the callers type with page.keyboard without
  // pressing the text first, and those keys go to whatever has the focus.
  await text.and(visit.page.locator(':focus')).waitFor();
  // The keyboard lifts the toolbar.
  await settled(visit.page);
}

/**
 * Goes by hasRoom and not by isWide: a wide window zoomed to less than 900 pixels has the phone's
 * button.
 */
const leaveText = (visit: Visit) =>
  visit.press(visit.hasRoom ? visit.words.button.done : visit.words.editor.hideKeyboard);

/** Opens a page, looks at it, and comes back. */
async function visitPage(visit: Visit, screen: string, thing: Locator | string): Promise<void> {
  await visit.press(thing);
  await settled(visit.page);
  await visit.look(screen);
  // The last back button is that of the page on top; one beneath may still have its own.
  await visit.press(visit.button(visit.words.button.back).last());
  await settled(visit.page);
}

/** Selects the last word of the line, as a finger or a mouse does. */
async function selectWord(visit: Visit, line: Locator): Promise<void> {
  // The point is counted from the top left corner of the text, so it is on the first line: near
  // its start in English, near its end in Arabic.
  await line.dblclick({ position: { x: 20, y: 10 } });
  await settled(visit.page);
}

/** A page with every kind of block, from its first line to its last. */
export async function blocks(visit: Visit): Promise<void> {
  const { page, language } = visit;
  await beginPage(visit);
  // The id is read only now, as the address has it once the new page is open.
  await page.evaluate(pasteBlocks, everyBlock(language, new URL(page.url()).searchParams.get('id')!));
  // The table stands for the whole paste: when it is there, the blocks are taken to have arrived.
  await page.getByRole('article').getByRole('table').waitFor();
  await leaveText(visit);
  // Gives numbered screens, "blocks 1", "blocks 2" and so on, until the end is in sight.
  await visit.lookThrough('blocks', page.getByRole('article'));
}

/** What gives words their looks: the toolbar, its menu, and all that these open. */
export async function looksOfWords(visit: Visit): Promise<void> {
  const { page, words } = visit;
  const { headings, sentence, short } = samplesIn(visit.language);
  const { editor } = words;
  await beginPage(visit);
  await visit.look('empty page');
  await visit.peek('add', words.button.add);
  const link = { insert: short[0], attributes: { href: 'https://studio.example/plan' } };
  await page.evaluate(pasteBlocks, [
    textOf('heading', headings[0], { level: 1 }),
    textOf('paragraph', [`${sentence} `, link]),
  ]);
  const line = page.getByText(sentence);
  await line.waitFor();
  await selectWord(visit, line);
  await visit.look('selected word');
  // Called anew whenever a step has closed the styles. It takes the last button of that name, the
  // one on top.
  const openStyles = async () => {
    await visit.press(visit.button(editor.textStyle).last());
    await settled(page);
  };
  await openStyles();
  await visit.look('text style');
  await visitPage(visit, 'fonts', page.getByRole('button', { name: `${words.titleBar.font}: ` }));
  // Coming back from the fonts doesn't lead to the styles, so they are opened once more.
  await openStyles();
  await visit.peek('colors', editor.textColor);
  // In a wide window the styles stay open beside the menu.
  if (!visit.isWide) await openStyles();
  await visit.press(visit.button(editor.link).last());
  const address = page.getByRole('dialog').getByRole('textbox').last();
  // Not an address, so that Enter brings up the complaint; the dialog stays open until close().
  await address.fill('no link');
  await page.keyboard.press('Enter');
  await settled(page);
  await visit.look('wrong link');
  await visit.close();
  // Exact, so that only the link itself matches and not the paragraph around it. Pressing it opens
  // its dialog.
  await visit.press(page.getByText(short[0], { exact: true }));
  await page.getByRole('dialog').waitFor();
  await visit.look('link');
  await visit.close();
  if (visit.hasRoom) await typeSigns(visit);
}

/** What "/", "@" and "[[" offer to those who have real keys, and the emojis. */
async function typeSigns(visit: Visit): Promise<void> {
  const { page } = visit;
  await page.keyboard.press('Control+ArrowDown');
  await page.keyboard.press('Enter');
  // The last one searches for something no entry is likely to have; a list must appear even then.
  for (const sign of ['/', '@', '[[', '@qqq']) {
    await page.keyboard.type(sign);
    await page.getByRole('listbox').waitFor();
    await visit.look(`list after ${sign}`);
    await page.keyboard.press('Escape');
    for (const _ of sign) await page.keyboard.press('Backspace');
  }
  await page.keyboard.press('Control+Alt+e');
  await page.getByRole('dialog').waitFor();
  await visit.look('emojis');
}

/** The sheets of dates, formulas, code, pictures and of blocks as a whole. */
export async function sheetsOfBlocks(visit: Visit): Promise<void> {
  const { page, words, language } = visit;
  const { plugins } = words.document;
  const { mixed, sentence } = samplesIn(language);
  const article = page.getByRole('article');
  await beginPage(visit);
  // The year is also what the date's button is found by below, so both have to change together.
  const date = { type: 'date', date: '2031-05-04T10:30:00.000', include_time: true };
  await page.evaluate(pasteBlocks, [
    textOf('paragraph', { insert: '$', attributes: { mention: date } }),
    textOf('callout', mixed),
    blockOf('math_equation', { formula: 'a^2+b^2' }),
    textOf('code', 'for room in rooms:'),
    blockOf('image', { url: 'https://studio.example/room.svg', width: 160 }),
    blockOf('image', { url: '' }),
    textOf('paragraph', sentence),
  ]);
  await visit.press(article.getByRole('button', { name: /2031/ }));
  await page.getByRole('dialog').waitFor();
  await visit.look('date');
  await visit.press(page.getByRole('button', { name: words.datePicker.reminderLabel }));
  await settled(page);
  await visit.look('reminder');
  // Two layers are open. This Escape takes away only the reminders; close() then needs the date's
  // dialog to be still there, since it waits for one to close.
  await page.keyboard.press('Escape');
  await settled(page);
  await visit.close();
  await visit.peek('formula', article.getByRole('button', { name: plugins.mathEquation.editMathEquation }));
  await visitPage(visit, 'languages', article.getByRole('button', { name: words.titleBar.language }));
  // Counted in the order of the pasted blocks that have this button: 0 is the callout, 1 the
  // formula, 2 the code and 3 the first picture. A block added or moved in the list above shifts
  // these numbers.
  const actions = article.getByRole('button', { name: plugins.action, exact: true });
  await visit.peek('actions of a callout', actions.first());
  // The peek has closed the actions, so they are opened again to go on to the colors.
  await visit.press(actions.first());
  await visitPage(visit, 'colors of a callout', plugins.optionAction.color);
  await visit.peek('actions of a picture', actions.nth(3));
  await visit.press(visit.button(plugins.image.addAnImage));
  await page.getByRole('dialog').waitFor();
  await visit.look('picture');
  // The second tab, chosen by its place and not by its name. It has to show a single text box, or
  // the fill below fails.
  await visit.press(page.getByRole('tab').nth(1));
  await page.getByRole('dialog').getByRole('textbox').fill('no picture');
  await page.keyboard.press('Enter');
  await settled(page);
  await visit.look('wrong picture');
  await visit.close();
}

/** The small table and the tables with fields in a text. */
export async function tablesInText(visit: Visit): Promise<void> {
  const { page, words, language } = visit;
  const { editor } = words;
  const { plugins, slashMenu } = words.document;
  const { sentence, longWord, short } = samplesIn(language);
  // Puts a block where the caret is, so the caret must stand in the text. The tile is looked for
  // in the dialog only, as a button outside may have the same name.
  const add = async (tile: string) => {
    await visit.press(words.button.add);
    await visit.press(visit.button(tile, page.getByRole('dialog')));
    await settled(page);
  };
  await beginPage(visit);
  await add(plugins.referencedGrid);
  await visit.look('tables to link');
  // Closed without a choice: no table gets linked, and the text is free for the next block.
  await visit.close();
  await add(editor.simpleTable);
  // Tab moves on to the next cell, so short[2] lands in the first cell, short[3] in the second,
  // then the sentence and the long word. insertText sends the text as a whole, without key
  // presses, which suits Arabic as well.
  for (const text of [short[2], short[3], sentence, longWord]) {
    await page.keyboard.insertText(text);
    await page.keyboard.press('Tab');
  }
  await settled(page);
  await visit.look('table');
  // At the cell's left edge, where the row's handle is close to the caret and to the caret's own handle.
  const first = page.getByRole('table').getByText(short[2]);
  const atStart = { position: { x: 2, y: 8 } };
  // Chooses between mouse and finger as visit.press does, which can't be told a position.
  await (visit.isWide ? first.click(atStart) : first.tap(atStart));
  await settled(page);
  await visit.look('table, caret at its edge');
  // The button's name also names the picture, so these two screens are called differently in each
  // language.
  for (const name of [editor.rowActions, editor.colActions]) await visit.peek(name, name);
  await visit.press(editor.colActions);
  await visit.press(plugins.table.bgColor);
  await settled(page);
  await visit.look('colors of a column');
  await visit.close();
  await settled(page);
  await page.keyboard.press('Control+ArrowDown');
  await page.keyboard.press('Enter');
  await add(slashMenu.grid.createANewGrid);
  // The database has the role of a grid, which tells it from the simple table above.
  await page.getByRole('grid').waitFor();
  await visit.look('grid in a text');
}

/** What makes a page one's own, and what can be done with it as a whole, down to the trash. */
export async function pageAsAWhole(visit: Visit): Promise<void> {
  const { page, words, language } = visit;
  const { cover } = words.document.plugins;
  const { title, sentence } = samplesIn(language);
  await beginPage(visit);
  await page.keyboard.insertText(sentence);
  await leaveText(visit);
  await settled(page);
  const name = page.getByRole('heading').getByRole('button').first();
  await visit.press(name);
  await page.getByRole('dialog').getByRole('textbox').fill(title);
  await visit.look('new name');
  await page.keyboard.press('Enter');
  // The next press would meet the dialog if it were still closing.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await visit.press(cover.addIcon);
  await settled(page);
  await visit.look('icons');
  await visit.press(page.getByText('😀').last());
  await settled(page);
  await visit.press(cover.addCover);
  await visit.look('cover and icon');
  await visit.peek('cover', cover.changeCover);
  await visit.peek('actions of the page', words.button.more);
  // Kept before the page is deleted, as it is the way back to it in the trash.
  const address = page.url();
  await visit.press(words.button.more);
  await visit.press(words.button.delete);
  await settled(page);
  await visit.look('deleted');
  await page.goto(address);
  await visit.button(words.deletePagePrompt.restore).waitFor();
  await visit.look('page in the trash');
  // Only looks at the question: peek closes it with Escape, and the page stays in the trash.
  await visit.peek('delete forever', words.deletePagePrompt.deletePermanent);
  await settled(page);
  // Replaces all from "id=" to the end: "?id=abc&x=1" becomes "?id=nobody". If the address had no
  // "id=", it would stay the same and open the deleted page again.
  await page.goto(address.replace(/id=.*/, 'id=nobody'));
  await page.locator('main').first().waitFor();
  await visit.look('no such page');
}

/** What people see when the core refuses to store their words, or to open a page. */
export async function refusedPages(visit: Visit): Promise<void> {
  const { page, words } = visit;
  await makeCoreRefusable(page);
  await page.reload();
  await beginPage(visit);
  // Set once the page is open and before the typing, so that the first thing refused is the
  // storing of the sentence.
  await refuse(page, 'ApplyAction');
  await page.keyboard.insertText(samplesIn(visit.language).sentence);
  await page.getByText(words.document.notSaved).waitFor();
  await visit.look('not saved');
  // Takes the place of the former refusal, so the next try to store gets through and the message
  // goes. It is also in force early enough for the page that is opened below.
  await refuse(page, 'OpenDocument');
  // The app tries again by itself.
  await page.getByText(words.document.notSaved).waitFor({ state: 'detached' });
  await leaveText(visit);
  await visit.goBack();
  // This name comes from the core and not from the app's texts, hence say() instead of words.
  const name = visit.say('Getting started');
  // On a zoomed page buttons stand in the middle of its row.
  await visit.press(visit.row(name).getByText(name));
  await visit.button(words.button.tryAgain).waitFor();
  await visit.look('page that can’t be opened');
}
