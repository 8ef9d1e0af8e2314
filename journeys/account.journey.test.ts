/*
 * Drives a build of the app with accounts in a real browser, against a cloud server that the tests
 * start, stop and write to themselves. One server and one build last for the whole file, while the
 * tests that run one after another unpack a new phone each. The helpers work on the module's
 * `page`, so a test has to call `open` or set `page` before it uses them. What a test changes on
 * the server outlives its phone and is put back after it. The walks at the end run concurrently
 * and therefore take nothing from this shared state but the address of the app.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { strFromU8, unzipSync } from 'fflate';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, inject, test } from 'vitest';
import { CloudServer } from '../cloud_stand_in/server/cloud_server.ts';
import type { Person } from '../cloud_stand_in/server/people.ts';
import { isChosen } from '../vite.offline.ts';
import { addressOf } from './address_of.ts';
import { linkOf, openWith, serveAppWithAccounts, withCloud } from './app_with_accounts.ts';
import { startButton } from './installation.ts';
import { Phone } from './phone.ts';
import { makeCoreRefusable, refuse } from './refusing_core.ts';
import { accountChapters } from './screens/chapters.ts';
import { obstaclesOnWalk, walksThrough } from './screens/obstacles_on_walk.ts';
import type { BuiltApp } from './serve_app.ts';
import { settled } from './settled.ts';
import { giveSoftKeyboard } from './soft_keyboard.ts';

declare global {
  interface Window {
    /**
     * Set by `countStarts` in the page that is open at that moment. A new page load loses it.
     */
    starts: number;
  }
}

let server: CloudServer;
let ada: Person;
let noor: Person;
let app: BuiltApp;
let phone: Phone;
let page: Page;
// The order matters: the address of the server is built into the app, so the server has to be
// listening first.
beforeAll(async () => {
  server = await CloudServer.open();
  [ada, noor] = server.people.known as [Person, Person];
  app = await serveAppWithAccounts(server.address);
});
// The server outlives each test, so a test that fails halfway must not leave it refusing sign-ins
// for the next one. This comes before the phone is thrown away, so that it happens even if that
// fails.
afterEach(async () => {
  server.refuses = false;
  for (const person of server.people.known) person.encryption_sign = '';
  await phone?.throwAway();
});
// If the build failed, `app` is still undefined, but the server is already open and has to be
// stopped.
afterAll(async () => {
  await app?.close();
  await server.goOffline();
});

/**
 * A string matches any part of the name, regardless of case: "Server" also finds "Server
 * Supabase". A tap fails if more than one button fits, hence `first()` or a dialog as the scope in
 * some places.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name });
const field = (name: string) => page.getByRole('textbox', { name, exact: true });
const treeItem = (name: string) => page.getByRole('treeitem', { name });

/** Opens the app on a new phone. `preferences` stand for settings that were chosen before. */
async function open(preferences: Readonly<Record<string, string>> = {}): Promise<void> {
  phone = await Phone.unpack();
  page = phone.page;
  await giveSoftKeyboard(page);
  await openWith(page, app.address, preferences);
  await startButton(page).waitFor();
}

/**
 * The same server plays the project here. The settings are in storage before the app's first
 * start, because `openWith` writes them from a page of the same origin that doesn't run the app.
 */
const openWithProject = () =>
  open({ kCloudType: '1', kSupbaseURL: server.address, kSupabaseAnonKey: 'anyone' });

/**
 * Works from wherever the "Continue with" buttons are shown, be it the first page or the settings.
 * It ends at home, so it can't be used for an account that asks for its secret first.
 */
async function signInAs(person: Person, service = 'Google'): Promise<void> {
  await button(`Continue with ${service}`).tap();
  await page.getByRole('link', { name: person.name }).tap();
  await isAtHomeAs(person);
}

/**
 * Asks for no more than an email, because an account that a test has just signed up has no
 * `Person` at hand. The tree is awaited too, so that callers may count its items right away.
 */
async function isAtHomeAs({ email }: Pick<Person, 'email'>): Promise<void> {
  await page.getByRole('tabpanel', { name: 'Home' }).getByText(email).waitFor();
  await treeItem('Getting started').waitFor();
}

/**
 * Has to begin where the settings can be reached. It returns right after the "Yes", so callers
 * must wait for what comes next.
 */
async function logOut(): Promise<void> {
  await button('Settings').tap();
  await button('Log out').tap();
  await page.getByRole('dialog').getByText('Yes').tap();
}

/** Nothing that opens an account may be left where others look: addresses, storage, reports. */
async function leavesNoToken(): Promise<void> {
  // A script in the page can't read the addresses of earlier history entries, and the way through
  // a sign-in passes several. The browser's own protocol lists them all.
  const browser = await phone.context.newCDPSession(page);
  const { entries } = await browser.send('Page.getNavigationHistory');
  await browser.detach();
  const stored = await page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }));
  await button('Settings').tap();
  await button('Report an issue').tap();
  // Waiting begins before the tap, as a download that starts at once would otherwise be missed.
  const download = page.waitForEvent('download');
  await button('Export log files').tap();
  const logs = Object.values(unzipSync(readFileSync(await (await download).path()))).map((log) =>
    strFromU8(log),
  );
  const traces = [stored, ...entries.map(({ url }) => url), ...logs].join('\n');
  // Without any logs the next check would pass without having looked at them.
  expect(logs.join()).not.toBe('');
  expect(server.handedOut.filter((secret) => traces.includes(secret))).toEqual([]);
  // The steps above end in the settings. Loading the home anew lets the caller go on from a known
  // place.
  await page.goto(`${app.address}/home`);
}

/** How often the app has started its core since this was called. */
async function countStarts(): Promise<() => Promise<number>> {
  // Counts by wrapping the method through which the page talks to its workers. Only messages sent
  // from now on count, and a page load removes both wrapper and counter, so call this after the
  // last reload.
  await page.evaluate(() => {
    const { postMessage } = Worker.prototype;
    window.starts = 0;
    Worker.prototype.postMessage = function (this: Worker, message: { name?: string }) {
      if (message.name === 'initSdk') window.starts += 1;
      postMessage.call(this, message);
    } as typeof postMessage;
  });
  return () => page.evaluate(() => window.starts);
}

// Looks at the build that the test setup provides, not at `app`, which is built with accounts.
test('the app as it ships offers no account, and has no program for one', async () => {
  phone = await Phone.unpack();
  page = phone.page;
  await page.goto(inject('address'));
  await startButton(page).waitFor();
  expect(await page.getByRole('button').count()).toBe(1);
  const assets = join(inject('builtApp'), 'assets');
  const programs = readdirSync(assets).filter((file) => file.endsWith('.js') && !isChosen(file));
  const forAccounts = /login-callback|GoTrueClient|postgres_changes/;
  // Lists the offending files instead of a mere yes or no, so that a failure names them.
  expect(programs.filter((file) => forAccounts.test(readFileSync(join(assets, file), 'utf8')))).toEqual([]);
});

test('an account opens its own pages, which no stranger’s link replaces, until the server ends the session', async () => {
  await open();
  await signInAs(ada);
  await leavesNoToken();
  await button('New page').first().tap();
  // Kept for the end of the test, where somebody else tries this address.
  const hers = await addressOf(page, 'Untitled');
  await button('Back').tap();
  await treeItem('Untitled').waitFor();

  await settled(page);
  // The link is genuine and would let its holder in as Noor, but this browser never asked for it.
  // So the app has to ask, and "Cancel" has to leave Ada's session as it was.
  await page.goto(await linkOf(noor, server, app.address));
  const question = page.getByRole('dialog', { name: 'Sign in with this link?' });
  await question.getByRole('button', { name: 'Cancel' }).tap();
  await isAtHomeAs(ada);
  await treeItem('Untitled').waitFor();
  await settled(page);
  // What is on the screen could still be Ada's while Noor's session is already stored. Only a
  // reload shows who is really signed in.
  await page.reload();
  await isAtHomeAs(ada);

  const starts = await countStarts();
  await server.endSessions(ada);
  await startButton(page).waitFor();
  await settled(page);
  // One start is right: none would leave the core with the ended session, and two would mean that
  // the end was handled twice. Had the page been loaded anew instead, there would be no counter
  // and this would fail as well.
  expect(await starts()).toBe(1);
  await page.getByText('The server has signed you out').waitFor();
  await signInAs(noor, 'GitHub');
  // Counting doesn't wait. It is meaningful only because `signInAs` returns once the tree is
  // drawn.
  expect(await treeItem('Untitled').count()).toBe(0);
  await page.goto(hers);
  await page.getByText('This page no longer exists').waitFor();
});

test('whoever isn’t let in reads why, and can try again', async () => {
  await open();
  const google = button('Continue with Google');
  await google.tap();
  await page.getByRole('link', { name: 'Cancel' }).tap();
  await page.getByText('the sign-in was not finished').waitFor();

  await google.tap();
  await page.getByRole('link', { name: ada.name }).waitFor();
  // She expects a link in her own tab alone.
  const otherTab = await phone.context.newPage();
  // Both tabs share their storage, and a sign-in is under way in the first. The question must
  // appear all the same, or Noor's link would pass for the end of Ada's try.
  await otherTab.goto(await linkOf(noor, server, app.address));
  await otherTab.getByRole('dialog', { name: 'Sign in with this link?' }).waitFor();
  await otherTab.close();
  await page.goBack();
  server.refuses = true;
  await google.tap();
  await page.getByRole('link', { name: ada.name }).tap();
  await page.getByText('the sign-in was not finished').waitFor();
  server.refuses = false;

  await server.goOffline();
  await google.tap();
  await page.getByText('The server can’t be reached').waitFor();
  await server.goOnline();
  await signInAs(ada);
  // None of these tries is on the way back.
  await settled(page);
  await page.goBack();
  // `openWith` visited this file just before the app, so it is the entry right before it in the
  // history. If any of the tries had left an entry, one step back would end there instead.
  expect(page.url()).toBe(`${app.address}/manifest.webmanifest`);
});

test('a guest who turns round at the sign-in reads that, and a stranger’s link isn’t what they asked for', async () => {
  await open();
  await startButton(page).tap();
  await button('Settings').tap();
  await button('Continue with Google').tap();
  await page.getByRole('link', { name: 'Cancel' }).tap();
  await page.getByText('the sign-in was not finished').waitFor();
  await settled(page);
  // The cancelled try is over. A link that arrives in the same tab afterwards must not be taken
  // for its late answer.
  await page.goto(await linkOf(noor, server, app.address));
  await page.getByRole('dialog', { name: 'Sign in with this link?' }).waitFor();
});

test('after a log-out, the way back to the home from which a guest signed in leads to the sign-in', async () => {
  await open();
  await startButton(page).tap();
  await button('Settings').tap();
  await signInAs(ada);
  await logOut();
  await startButton(page).waitFor();
  await settled(page);
  // The step back leads to an entry from the time when the guest was at home. Nobody is signed in
  // any more, so the start page has to appear there instead of pages.
  await page.goBack();
  await settled(page);
  await startButton(page).tap();
  await treeItem('Getting started').waitFor();
});

test('an account made with an email lets its owner in again', async () => {
  await openWithProject();
  const email = 'mira@example.com';
  const enter = async (password: string) => {
    await field('Email').fill(email);
    await field('Password').fill(password);
  };
  await startButton(page).tap();
  await button('Settings').tap();
  await button('Continue with email').tap();
  // Enter leads from field to field, and in the last one it signs up.
  await field('Email').tap();
  // Nothing but the first field is tapped, so the texts land correctly only if each Enter moves
  // the focus: email, password, password again. The third Enter submits.
  for (const text of [email, 'long enough', 'long enough']) {
    await page.keyboard.type(text);
    await page.keyboard.press('Enter');
  }
  await isAtHomeAs({ email });
  await page.getByText('Those that you wrote without one stay on this device').waitFor();
  // A page of this account's own, by which the later sign-in is recognised as the same account.
  await button('New page').first().tap();
  await button('Back').tap();
  await treeItem('Untitled').waitFor();
  await logOut();

  await button('Continue with email').tap();
  // The form opens for signing up. This tap turns it into the one for signing in, and the next tap
  // on the same name submits it.
  await button('Sign in').tap();
  await enter('forgotten');
  await button('Sign in').tap();
  await page.getByText('don’t belong together').waitFor();
  // What is wrong has the focus.
  await page.keyboard.press('Control+A');
  await page.keyboard.type('long enough');
  await button('Sign in').tap();
  await isAtHomeAs({ email });
  await treeItem('Untitled').waitFor();
  await leavesNoToken();
});

test('whoever has named a server that lets nobody in finds back to the app’s own cloud', async () => {
  // Names under `.example` are reserved and belong to no real host, so the sign-in can't reach
  // anything.
  await open({ kCloudType: '3', kVelquistCloudBaseURL: 'https://nowhere.example' });
  await button('Continue with Google').tap();
  const refusal = page.getByText('The server can’t be reached');
  await refusal.waitFor();
  await button('Settings').tap();
  await button('Use the app').waitFor();
  // The message is gone: it would cover the way back.
  expect(await refusal.count()).toBe(0);
  await button('Use the app').tap();
  await signInAs(ada);
  // "Back" leads out of the app, and not to the sign-in page.
  await settled(page);
  await page.goBack();
  expect(page.url()).toBe(`${app.address}/manifest.webmanifest`);
});

test('whose server it is counts once a restart is confirmed, and only a safe address does', async () => {
  await open();
  await startButton(page).tap();
  await button('Settings').tap();
  await button('Server Velquist Cloud').tap();
  // "Server" finds the button whatever its present choice is, as that is part of its name. The
  // radio needs the exact name, because "Velquist Cloud" is also the beginning of "Velquist Cloud
  // on your own server". The last line waits until the choice shows.
  const choose = async (type: string) => {
    await button('Server').tap();
    await page.getByRole('radio', { name: type, exact: true }).tap();
    await button(`Server ${type}`).waitFor();
  };
  // There are two buttons of this name: the one on the page opens the question, and the one in the
  // dialog confirms it.
  const restart = async () => {
    await button('Restart').tap();
    await page.getByRole('dialog').getByRole('button', { name: 'Restart' }).tap();
  };

  const ownServer = 'Velquist Cloud on your own server';
  await choose(ownServer);
  // One address for each reason: another scheme, no host, a user name with password, and plain
  // http to a distant host. The last differs from the others in being complete and well formed.
  const refusals = [
    ['ftp://x', 'must begin with http:// or https://'],
    ['https://', 'not complete'],
    ['https://me:pw@x', 'Leave out the user name and password'],
    ['http://far.example', 'must begin with https://'],
  ] as const;
  for (const [address, reason] of refusals) {
    await field('Server address').fill(address);
    await button('Restart').tap();
    await page.getByRole('alert').getByText(reason).waitFor();
  }
  await field('Server address').fill(server.address);
  await button('Restart').tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).tap();
  await settled(page);
  // After "Cancel" the choice may still be on the screen. The reload shows that nothing of it was
  // stored.
  await page.reload();
  await button('Server Velquist Cloud').waitFor();

  await choose(ownServer);
  await field('Server address').fill(server.address);
  await restart();
  await button(`Server ${ownServer}`).waitFor();
  await choose('On this device');
  await restart();
  await button('Server On this device').waitFor();
  await choose('Supabase');
  await field('Supabase URL').fill(server.address);
  await field('Supabase anon key').fill('anyone');
  await restart();
  await button('Server Supabase').waitFor();
  // Who has only tried the app so far can sign in from its settings.
  await button('Back').tap();
  await signInAs(noor, 'GitHub');
});

test('a Supabase project tells each change once, and gives an encrypted account only to who knows its secret', async () => {
  await openWithProject();
  await makeCoreRefusable(page);
  await signInAs(noor);
  await leavesNoToken();
  await isAtHomeAs(noor);
  // Writes a row on the server, as if the change came from another device of Noor's. The app has
  // to learn of it without any action on the page.
  const write = (name: string) =>
    server.write({ table: 'vq_collab_update_folder', type: 'INSERT', record: { uid: noor.uid, name } });
  await write('Groceries');
  await treeItem('Groceries').waitFor();
  // Cuts the connection and lets the app find back. A second subscription beside the first would
  // tell of "Plums" twice, and changes told again would double "Groceries".
  await server.goOffline();
  await server.goOnline();
  await write('Plums');
  await treeItem('Plums').waitFor();
  await settled(page);
  expect(await treeItem('Groceries').count()).toBe(1);
  expect(await treeItem('Plums').count()).toBe(1);

  await button('Settings').tap();
  await button('Server').tap();
  // The state is part of the search, so `sync(true).tap()` taps a switch that is on, and waiting
  // for `sync(false)` proves that it went off.
  const sync = (isOn: boolean) => page.getByRole('switch', { name: 'Sync', checked: isOn });
  await refuse(page, 'SetCloudConfig');
  await sync(true).tap();
  // A status element without words in it doesn't count as a message.
  await page.getByRole('status').filter({ hasText: /\w/ }).waitFor();
  // The refused change must not stick: the switch is on again, as the core still has it.
  await sync(true).waitFor();
  await refuse(page);
  await sync(true).tap();
  await sync(false).waitFor();

  await phone.context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.getByRole('switch', { name: 'Encrypt data' }).tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Encrypt data' }).tap();
  const offer = page.getByRole('dialog', { name: 'Without it there is no way back to your pages' });
  // Declined on purpose, so that the first `leaveServer` meets an account whose secret was never
  // seen.
  await offer.getByRole('button', { name: 'Go on without it' }).tap();
  // Goes as far as the first "Restart" and leaves the answer to the caller, because a different
  // dialog follows each time: first the offer of the secret, then, once it is copied, the notice
  // about signing out.
  const leaveServer = async () => {
    await settled(page);
    await page.reload();
    await button('Server').tap();
    await page.getByRole('radio', { name: 'On this device' }).tap();
    await button('Restart').tap();
  };
  await leaveServer();
  // Whoever has never seen their secret is offered it before they go.
  await offer.getByRole('button', { name: 'Copy the secret' }).tap();
  await page.getByRole('status').getByText('Copied').waitFor();
  await leaveServer();
  await page.getByRole('dialog', { name: 'You will be signed out' }).waitFor();
  const secret = await page.evaluate(() => navigator.clipboard.readText());
  // Leaves the dialog unanswered. The server therefore stays the same, and Noor can log out and
  // come back to it.
  await page.goto(`${app.address}/home`);
  await logOut();

  // `signInAs` would wait for the home, but here the question for the secret comes first.
  await button('Continue with Google').tap();
  await page.getByRole('link', { name: noor.name }).tap();
  await field('Your secret').fill('guessed');
  expect(await field('Your secret').getAttribute('type')).toBe('password');
  await button('OK').tap();
  await page.getByRole('alert').getByText("This isn't the secret of your account.").waitFor();
  // A copy often has a blank at its end, which dots hide.
  await field('Your secret').fill(`${secret} `);
  await button('OK').tap();
  await isAtHomeAs(noor);
  await treeItem('Plums').waitFor();

  await server.endSessions(noor);
  await startButton(page).waitFor();
});

// Each walk gets a cloud of its own from `withCloud`, so walks running side by side don't see each
// other's people and pages. An empty object means that no screen had an obstacle.
test.concurrent.each(walksThrough(accountChapters))(
  'everybody gets through all screens of $chapter on $device, by day and by night',
  async ({ chapter, isWide }) => {
    const found = await obstaclesOnWalk(isWide, (visit) =>
      withCloud(visit.page, app.address, (cloud) => accountChapters[chapter]!(visit, cloud)),
    );
    expect(found).toEqual({});
  },
);
