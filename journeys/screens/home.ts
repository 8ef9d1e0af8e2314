import type { Visit } from './visit.ts';

/** The first start, and the home of somebody new. */
export async function home(visit: Visit): Promise<void> {
  await visit.button(visit.words.signIn.loginStartWithAnonymous).waitFor();
  await visit.look('sign-in');
  await visit.start();
  await visit.look('home');
  await visit.press(visit.button(words.pageTree.unfold, visit.row(say('Getting started'))));
  await visit.look('home, a page unfolded');
  await visit.newPage(visit.write('Lemon cake', 'كعكة الليمون'));
  await visit.look('new page');
  await visit.goBack();
  await visit.row(visit.write('Lemon cake', 'كعكة الليمون')).waitFor();
  await page.getByRole('tab', { name: words.tabs.favorites }).click();
  await visit.look('favorites');
}
