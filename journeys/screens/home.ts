import type { Visit } from './visit.ts';

/** The first start, the home and what hangs on it. */
export async function home(visit: Visit): Promise<void> {
  await visit.button(visit.words.signIn.loginStartWithAnonymous).waitFor();
  await visit.look('sign-in');
  await visit.start();
  await visit.look('home');
}
