/*
 * Walks through the screens of somebody with an account, from signing in to being signed out by
 * the server. The first known person signs in and stays signed in until the last step, while the
 * second serves only to make a link that this session doesn't expect. The walk needs a page that
 * already stands at the sign-in screen, because it takes the app's origin from the page's address.
 */
import type { CloudServer } from '../../cloud_stand_in/server/cloud_server.ts';
import { linkOf } from '../app_with_accounts.ts';
import type { Visit } from './visit.ts';

/** The home and the settings of somebody with an account, and how it can end. */
export async function account(visit: Visit, server: CloudServer): Promise<void> {
  const { page, words } = visit;
  const { signIn, settings } = words;
  const [ada, noor] = server.people.known;

  await visit.press(signIn.LogInWithGoogle);
  await visit.press(page.getByRole('link', { name: ada!.name }));
  await page.getByRole('treeitem').first().waitFor();
  await visit.look('home with an account');
  await page.goto(await linkOf(noor!, server, new URL(page.url()).origin));
  await visit.see('link that nobody expects', signIn.unexpectedLink);
  await visit.press(words.button.cancel);
  await page.getByRole('treeitem').first().waitFor();

  await visit.press(settings.title);
  await page.getByText(ada!.email).last().waitFor();
  await visit.look('settings');
  await visit.press(page.getByRole('button', { name: ada!.name }));
  await page
    .getByRole('textbox')
    .fill(visit.write('Adelaide Winterbottom-Featherstonehaugh', 'عبد الرحمن بن عبد العزيز الشتوي'));
  await visit.look('name');
  await visit.press(words.button.save);
  // The dialog has to be gone, or it would still cover the settings in the next look.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await visit.look('settings with a long name');
  await visit.button(settings.menu.logout).scrollIntoViewIfNeeded();
  await visit.look('end of the settings');
  await visit.peek('log out', settings.menu.logout);
  // This comes last, as nothing that needs the session works after it.
  await server.endSessions(ada!);
  await visit.see('signed out by the server', signIn.ended);
}
