/*
 * Walks from the first start through the settings and stops at each screen on the way. Rows are
 * opened by the app's own labels in the visitor's language, and each sheet or page is left again
 * before the next row is pressed, as the rows lie beneath. The walk ends logged in, on the
 * settings.
 */
import type { Visit } from './visit.ts';

export async function settings(visit: Visit): Promise<void> {
  const { page, words } = visit;
  const { appearance, mobile, menu } = words.settings;
  const row = (name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) }).first();
  await visit.start();
  await visit.press(words.settings.title);
  await row(appearance.themeMode.label).waitFor();
  await visit.look('settings');
  await visit.press(row(words.defaultUsername));
  await visit.look('user name');
  await page.getByRole('textbox', { name: mobile.username }).fill('');
  await visit.press(words.button.save);
  await visit.look('user name, empty');
  await visit.close();
  await visit.peek('theme', row(appearance.themeMode.label));
  await visit.peek('direction', row(appearance.textDirection.label));

  await visit.press(row(appearance.fontFamily.label));
  const search = page.getByRole('textbox', { name: words.search.label });
  await search.waitFor();
  await visit.look('fonts');
  await search.fill('qqq');
  await visit.look('no such font');
  // Cut off before the font is chosen, so that loading it fails. This holds for the whole browser
  // context until it is taken back below.
  await page.context().setOffline(true);
  await search.fill('caveat');
  await visit.press(page.getByRole('radio', { name: 'Caveat' }));
  await page.getByText(appearance.fontFamily.notLoaded).waitFor();
  await visit.look('font that can’t be loaded');
  await page.context().setOffline(false);
  await visit.goBack();

  await visit.press(row(menu.language));
  await visit.look('languages');
  await visit.goBack();
  await visit.peek('report', row(words.workspace.errorActions.reportIssue));
  await visit.press(menu.logout);
  await visit.look('question before logging out');
  // Escape answers the question with no, so the settings are still there for the last look.
  await visit.close();
  await visit.look('end of the settings');
}
