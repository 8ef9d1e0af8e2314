import { makeCoreRefusable, refuse } from '../refusing_core.ts';
import { settled } from '../settled.ts';
import { spoilStore } from '../spoil_store.ts';
import type { Visit } from './visit.ts';

/** What people see when something doesn't work. */
export async function failures(visit: Visit): Promise<void> {
  const { page, words, say } = visit;
  const { start, error, workspace, settings } = words;
  const { origin } = new URL(page.url());
  const first = visit.row(say('Getting started'));
  const see = async (text: string, screen: string) => {
    await page.getByText(text).last().waitFor();
    await visit.look(screen);
  };
  await visit.start();
  // Waits until the core has moved its journal into the file: done later, that would overwrite the damage. On the core's
  // own clock that comes first, however busy the machine is.
  await settled(page);
  await page.workers()[0]!.evaluate(() => new Promise((resolve) => setTimeout(resolve, 2500)));
  // The unused middle of one of the file's pages: nothing is lost, but the check finds it.
  await spoilStore(page, origin, 4096 + 30 * 8192 + 4000, 16);
  await see(start.damaged, 'damage that was found');
  await visit.press(page.getByText(start.carryOver, { exact: true }));
  await see(start.carriedOver, 'pages carried over');
  await first.waitFor();
  await page.goto(`${origin}/settings`);
  await see(settings.damagedFile.title, 'settings with a damaged file');
  await visit.peek('question before it is removed', settings.damagedFile.remove);

  await makeCoreRefusable(page);
  await page.goto(`${origin}/docs?id=gone`);
  await see(error.weAreSorry, 'page that is gone');
  await refuse(page, 'GetCurrentWorkspaceSetting');
  await visit.goBack();
  await see(workspace.failedToLoad, 'workspace that can’t be read');
  await refuse(page, 'OpenDocument');
  await visit.press(words.button.tryAgain);
  await visit.press(first.getByText(say('Getting started')));
  await see(error.weAreSorry, 'page that can’t be read');
  await visit.goBack();
  await page.workers()[0]!.evaluate(() => self.close());
  await see(start.coreLost, 'core that has ended');

  const other = await page.context().newPage();
  await other.goto(origin);
  await other.getByRole('treeitem').first().waitFor();
  await page.goto(origin);
  await see(start.inUse, 'open elsewhere');
  await other.close();
  await first.waitFor();

  // The first page of the file, which lists its tables.
  await settled(page);
  await spoilStore(page, origin, 4096, 8192);
  await see(start.damaged, 'store that can’t be opened');
  await page.evaluate(behaveAsOnHomeScreen);
  await visit.peek('file that took long', start.saveDamaged);
}

/** Runs in the page. An iPhone takes a file only right after a tap. */
function behaveAsOnHomeScreen(): void {
  Object.assign(navigator, {
    canShare: () => true,
    share: () => Promise.reject(new DOMException('', 'NotAllowedError')),
  });
  Object.defineProperty(navigator, 'standalone', { value: true });
}
