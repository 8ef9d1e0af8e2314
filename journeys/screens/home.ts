import type { Visit } from './visit.ts';

/** The first start, the home and what hangs on it. */
export async function home(visit: Visit): Promise<void> {
  const { page, words, say } = visit;
  await visit.button(words.signIn.loginStartWithAnonymous).waitFor();
  await visit.look('sign-in');
  await visit.press(words.signIn.loginStartWithAnonymous);
  await page.getByRole('treeitem', { name: say('Getting started') }).waitFor();
  await visit.look('home');
}
