/*
 * Replaces one release by another under bad conditions: slow or broken lines, missing files, a
 * full storage, a host with other habits, a core that fails. Each test installs a release, changes
 * what the host offers, and then checks with `opensWhole` or `releaseOf` which one the phone
 * opens. The rule throughout is that the release in use stays whole until the next has arrived
 * completely. The tests run for two service workers, except where one is skipped.
 */
import { appendFileSync, readdirSync, readFileSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, inject, test } from 'vitest';
import { Host } from './host.ts';
import {
  install,
  opensWhole,
  releaseOf,
  reopen,
  severalOpenings,
  startButton,
  update,
} from './installation.ts';
import { Phone } from './phone.ts';
import { Releases } from './releases.ts';

const firstWorker = readFileSync(join(import.meta.dirname, 'first_service_worker.js'), 'utf8');

// Only the releases made with `worker` get the given one. Later ones, such as B, are made without
// it and carry the built worker, so the second round tests the change from the first worker to
// today's.
describe.each([
  { kind: 'today’s', worker: undefined },
  { kind: 'the first', worker: firstWorker },
])('with $kind service worker', ({ worker }) => {
  let releases: Releases;
  let a: string;
  let host: Host;
  let phone: Phone;
  beforeEach(async () => {
    releases = new Releases(inject('builtApp'));
    a = releases.make('A', { worker });
    host = await Host.open(a);
    phone = await Phone.unpack();
  });
  afterEach(async () => {
    await phone.throwAway();
    await host.goOffline();
    releases.throwAway();
  });

  test('a release that is on its way survives an opening, and one that breaks off harms nothing', async () => {
    const { page } = phone;
    await install(page, host);

    const b = releases.make('B');
    host.folder = b;
    const slowLine = host.hold(/run_application/);
    await reopen(page, host);
    await slowLine.reached;
    await reopen(page, host);
    expect(await releaseOf(page)).toBe('A');
    // Awaited only after `goOn`: until then the line holds back a file that the release needs.
    const arrived = update(page);
    // Asked for only once it is awaited: it may arrive at once.
    await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
    slowLine.goOn();
    expect(await arrived).toBe(true);
    await opensWhole(page, host, b);

    host.folder = releases.make('C');
    // This line is never let go. Opening the app again while C is stuck must still give all of B.
    const brokenLine = host.hold(/run_application/);
    await reopen(page, host);
    await brokenLine.reached;
    await reopen(page, host);
    await opensWhole(page, host, b);
  });

  test.skipIf(worker)('a release opens though the one in use is asked for files as it ends', async () => {
    const { page } = phone;
    await install(page, host);
    await reopen(page, host);
    host.folder = releases.make('B');
    const next = await page.evaluate(async () => {
      const registration = await navigator.serviceWorker.ready;
      const program = document.querySelector<HTMLScriptElement>('script[type=module][src]')!.src;
      const former = registration.active;
      // Left to itself, Chromium looks for it only once nobody has asked for anything for a while.
      await registration.update();
      // The requests keep the former worker busy while the next one waits. The countdown starts
      // only when there is a waiting worker, so the loop ends after 30 more requests at the
      // latest, even if it never takes over. The page fetched afterwards then shows which worker
      // answers.
      let rest = 30;
      while (registration.active === former && rest > 0) {
        await fetch(program);
        if (registration.waiting) rest--;
      }
      return (await fetch('/index.html')).text();
    });
    expect(next).toContain('<meta name="release" content="B"');
  });

  test('a release that can’t be had leaves the one in use, and the next good one arrives', async () => {
    const { page } = phone;
    await install(page, host);

    // The same files with another service worker, which can't have any of them.
    appendFileSync(join(host.folder, 'service_worker.js'), '// changed');
    // The added text changes the worker's bytes, and that is enough for the browser to take it for
    // a new one. Its release must fail without touching A's files.
    host.failing = /assets/;
    await update(page);
    await opensWhole(page, host, a);

    const b = releases.make('B');
    host.folder = b;
    // A single file that can't be had is enough to keep the whole release out.
    host.failing = /document_page/;
    expect(await update(page)).toBe(false);
    await opensWhole(page, host, a);
    host.failing = undefined;

    // The app stands in for a script that is missing, and the browser may keep that for a year.
    const assets = join(host.folder, 'assets');
    const script = readdirSync(assets).find((name) => name.startsWith('document_page'))!;
    renameSync(join(assets, script), join(host.folder, script));
    expect(await update(page)).toBe(false);
    await opensWhole(page, host, a);
    // With the script back in its place, a wrong answer kept from the try before must not spoil
    // the next one.
    renameSync(join(host.folder, script), join(assets, script));

    const session = await phone.context.newCDPSession(page);
    const origin = host.address;
    // With room for only 1,000,000 bytes the release can't be stored. The second call names no
    // size, which lifts the limit again.
    await session.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1_000_000 });
    expect(await update(page)).toBe(false);
    await session.send('Storage.overrideQuotaForOrigin', { origin });
    await opensWhole(page, host, a);

    expect(await update(page)).toBe(true);
    await opensWhole(page, host, b);
  });

  test('the app opens again on a host that leads elsewhere and knows no address but the files', async () => {
    const { page } = phone;
    host.shortensAddresses = true;
    host.answersUnknown = false;
    await install(page, host);
    if (!worker) await opensWhole(page, host, a);

    // The first one has kept a page that browsers refuse. Whoever tries again gets the next release.
    const b = releases.make('B');
    host.folder = b;
    // An opening that fails becomes the text of its error. It is not "B", so the poll opens the
    // app again after 3000 milliseconds instead of ending the test.
    const open = () => reopen(page, host).then(() => releaseOf(page), String);
    await expect.poll(open, { interval: 3000, ...severalOpenings }).toBe('B');
    await opensWhole(page, host, b);
  });

  test('a release whose core fails is replaced by the next one with a single tap', async () => {
    const { page } = phone;
    // In `make`, scripts whose names start with `core-` get this text as their whole content; the
    // other files stay intact, so the page itself can still offer "Try again".
    host.folder = releases.make('bad', { worker, files: { 'core-': 'throw new Error("A bad release")' } });
    await install(page, host);
    await reopen(page, host);
    const tryAgain = page.getByRole('button', { name: 'Try again' });
    await tryAgain.waitFor();

    host.folder = releases.make('good');
    // Tapped just once: the start button that follows must already belong to the good release.
    await tryAgain.tap();
    await startButton(page).waitFor();
    expect(await releaseOf(page)).toBe('good');
  });
});
