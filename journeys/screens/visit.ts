import type { Locator, Page } from 'playwright-core';
import type { Phone } from '../phone.ts';
import { settled } from '../settled.ts';
import { wordsOf } from '../words.ts';

/** Stops at a screen that is now open: to take its picture, or to find what is wrong with it. */
export type Look = (screen: string, page: Page) => Promise<unknown>;

/** Somebody who goes through the app in their language, on a phone or at a computer, and looks at each screen. */
export class Visit {
  readonly page: Page;
  readonly language: string;
  /** The app's texts in the person's language. */
  readonly words: ReturnType<typeof wordsOf>['app'];
  /** What the core says there for an English text of its own, as for the name of the first page. */
  readonly say: (english: string) => string;
  readonly isWide: boolean;
  readonly #look: Look;

  constructor(phone: Phone, language: string, isWide: boolean, look: Look) {
    const { app, say } = wordsOf(language);
    this.page = phone.page;
    this.language = language;
    this.words = app;
    this.say = say;
    this.isWide = isWide;
    this.#look = look;
  }

  /** Something to type: people write in their own language. */
  write(english: string, arabic: string): string {
    return this.language.startsWith('ar') ? arabic : english;
  }

  /** Whether they read from the right to the left. */
  get isReversed(): boolean {
    return /^(ar|fa|ur)/.test(this.language);
  }

  /** Whether the window is wide enough for menus beside buttons. A wide window that is zoomed in looks like a phone. */
  get hasRoom(): boolean {
    return this.isWide && this.page.viewportSize()!.width >= 900;
  }

  /** Leads from the first start to the home screen, where "Getting started" is the only page. */
  async start(): Promise<void> {
    await this.press(this.words.signIn.loginStartWithAnonymous);
    await this.row(this.say('Getting started')).waitFor();
  }

  /** A page in the tree. */
  row(name: string): Locator {
    return this.page.getByRole('treeitem', { name, exact: true });
  }

  /** Makes a page at the top of the tree, names it and opens it: the caret stands in it. */
  async newPage(name: string): Promise<void> {
    const { words, page } = this;
    await this.press(words.pageTree.newPage);
    await page.getByRole('article').waitFor();
    await settled(page);
    const ownName = this.button(words.menuAppHeader.defaultNewPageName, page.getByRole('heading'));
    // On a phone on its side, the name is hidden while the keyboard is up.
    const isAway = !(await ownName.isVisible());
    if (isAway) await this.press(words.editor.hideKeyboard);
    await this.press(ownName);
    await page.getByRole('textbox', { name: words.button.rename }).fill(name);
    await page.keyboard.press('Enter');
    await page.getByRole('heading', { name }).waitFor();
    if (!isAway) return;
    await this.press(page.getByRole('article'));
    await settled(page);
  }

  /** Leaves the page that is open. */
  async goBack(): Promise<void> {
    const back = this.button(this.words.button.back).last();
    const hideKeyboard = this.button(this.words.editor.hideKeyboard).last();
    await back.or(hideKeyboard).first().waitFor();
    if (!(await back.isVisible())) await this.press(hideKeyboard);
    await this.press(back);
  }

  /** Names are those of this moment: a chapter has each one once. */
  async look(screen: string): Promise<void> {
    await this.#look(screen, this.page);
  }

  /** Waits for a text, then looks at the screen that has it. */
  async see(screen: string, text: string): Promise<void> {
    await this.page.getByText(text).first().waitFor();
    await this.look(screen);
  }

  button(name: string | RegExp, within: Page | Locator = this.page): Locator {
    return within.getByRole('button', { name, exact: true });
  }

  /** By a finger or by a mouse, whichever they have. A text is the name of a button. */
  async press(thing: Locator | string): Promise<void> {
    const target = typeof thing === 'string' ? this.button(thing).first() : thing;
    await target.evaluate((element) => window.aboutToPress?.(element));
    await (this.isWide ? target.click() : target.tap());
  }

  /** Scrolls a thing into view, without this counting as movement by itself. */
  async scrollTo(thing: Locator): Promise<void> {
    const tell = (isMoving: boolean) =>
      this.page.evaluate((isMoving) => window.moveByTest?.(isMoving), isMoving);
    await tell(true);
    await thing.scrollIntoViewIfNeeded();
    await tell(false);
  }

  /** Opens a sheet, menu or dialog, looks at it and closes it again. */
  async peek(screen: string, thing: Locator | string): Promise<void> {
    await this.press(thing);
    await this.page.getByRole('dialog').last().waitFor();
    await this.look(screen);
    await this.close();
  }

  /** Looks at all of a text that scrolls, one screen after the other. */
  async lookThrough(screen: string, text: Locator): Promise<void> {
    for (let at = 0; ; at++) {
      const isWhole = await text.evaluate((element, at) => {
        let scroller = element;
        while (
          scroller.scrollHeight <= scroller.clientHeight + 1 ||
          getComputedStyle(scroller).overflowY === 'visible'
        ) {
          if (!scroller.parentElement) return true;
          scroller = scroller.parentElement;
        }
        // The last line of one screen is the first one of the next.
        const step = scroller.clientHeight - 40;
        scroller.scrollTop = at * step;
        return (
          scroller.scrollTop < at * step - 1 ||
          scroller.scrollTop + scroller.clientHeight >= scroller.scrollHeight - 1
        );
      }, at);
      await this.look(`${screen} ${at + 1}`);
      if (isWhole) return;
    }
  }

  /** Closes whatever lies on top. */
  async close(): Promise<void> {
    const open = await this.page.getByRole('dialog').last().elementHandle();
    await this.page.keyboard.press('Escape');
    await open!.waitForElementState('hidden');
  }
}
