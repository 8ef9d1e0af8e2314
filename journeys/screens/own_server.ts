/*
 * Follows a guest who moves to a server of their own, from the settings through a new account to
 * its encryption and the next sign-in. The server is handed in already running, and only its
 * address is entered here. Later steps depend on earlier ones: the account made halfway is the one
 * that signs in at the end, and it is asked for a secret because encryption was turned on before.
 * Mistakes are made on purpose along the way, each followed by the right entry, except for the
 * wrong secret at the end.
 */
import type { CloudServer } from '../../cloud_stand_in/server/cloud_server.ts';
import type { Visit } from './visit.ts';

/** A guest names a server of their own, makes an account there with an email and encrypts it. */
export async function ownServer(visit: Visit, server: CloudServer): Promise<void> {
  const { page, words, say } = visit;
  const { signIn, signUp } = words;
  const { menu, title: settings } = words.settings;
  const field = (name: string) => page.getByRole('textbox', { name, exact: true });
  // A setting is found by its label together with its present value, so a wait for such a row also
  // checks that the value has changed.
  const row = (name: string, value: string) => page.getByRole('button', { name: `${name} ${value}` });

  await visit.start();
  await visit.press(settings);
  await visit.scrollTo(visit.button(signIn.LogInWithGoogle));
  await visit.look('end of a guest’s settings');
  await visit.press(row(menu.cloudServerType, menu.cloudVelquist));
  await page.getByRole('heading', { name: menu.cloudSettings }).last().waitFor();
  await visit.look('cloud settings');
  const choose = (type: string) => visit.press(page.getByRole('radio', { name: type, exact: true }));
  await visit.press(row(menu.cloudServerType, menu.cloudVelquist));
  await page.getByRole('dialog').waitFor();
  await visit.look('servers');
  await choose(menu.cloudVelquistSelfHost);
  await field(menu.cloudURL).waitFor();
  await visit.look('own server');
  // The row now bears the value chosen a moment ago. With the former value it would no longer be
  // found.
  await visit.press(row(menu.cloudServerType, menu.cloudVelquistSelfHost));
  await choose(menu.cloudSupabase);
  // Pressed with the address still empty, to be told that it is missing.
  await visit.press(menu.restartApp);
  await visit.see('nothing entered', menu.cloudSupabaseUrlCanNotBeEmpty);
  await field(menu.cloudSupabaseUrl).fill(server.address);
  await field(menu.cloudSupabaseAnonKey).fill('eyJhbGciOiJIUzI1NiIsInR5cCI6IkpXVCJ9.eyJyb2xlIjoiYW5vbiJ9');
  await visit.press(menu.restartApp);
  await page.getByRole('dialog').waitFor();
  await visit.look('restart');
  // The page and the dialog both have a button with this label, so the search is limited to the
  // dialog.
  await visit.press(visit.button(menu.restartApp, page.getByRole('dialog')));
  // The restart loads the app anew, and the row with the new value shows that the choice outlived
  // it.
  await row(menu.cloudServerType, menu.cloudSupabase).waitFor();
  await visit.look('a project');
  await visit.goBack();
  // Used for the guest and later for the account. Both end at the same screen, and its button for
  // guests tells that the way out is complete.
  const logOut = async () => {
    await visit.press(menu.logout);
    await visit.press(words.button.yes);
    await visit.button(signIn.loginStartWithAnonymous).waitFor();
  };
  await logOut();
  // The first 20 characters are enough to find the sentence.
  await page.getByText(signIn.guestPages.slice(0, 20)).waitFor();
  await visit.look('ways to sign in for a guest');

  await visit.press(signIn.withEmail);
  await visit.button(signUp.getStartedText).waitFor();
  await visit.look('new account');
  // An account with this address exists on the server already, so the attempt ends in a message
  // and not in a home.
  await field(signUp.emailHint).fill('ada@example.com');
  await field(signUp.passwordHint).fill('plum jam');
  await field(signUp.repeatPasswordHint).fill('plum jam');
  await visit.press(signUp.getStartedText);
  await visit.see('address with an account', signUp.emailTaken);
  await visit.press(signIn.buttonText);
  await visit.press(signUp.title);
  // Fills the form of a new account, or that of signing in, which has no second field for the
  // password. `repeated` is left out there, as waiting for the missing field would fail.
  const enter = async (password: string, repeated?: string) => {
    await field(signUp.emailHint).fill('wilhelmina.featherstonehaugh@department.example');
    await field(signUp.passwordHint).fill(password);
    if (repeated) await field(signUp.repeatPasswordHint).fill(repeated);
  };
  // `plum jam` and `plum` differ, so no account is made yet. The same address is free for the
  // second attempt.
  await enter('plum jam', 'plum');
  await visit.press(signUp.getStartedText);
  await visit.see('passwords differ', signUp.unmatchedPasswordError);
  await enter('plum jam', 'plum jam');
  await visit.press(signUp.getStartedText);
  await page.getByRole('treeitem').first().waitFor();
  await visit.look('home with a long address');

  await visit.press(settings);
  await visit.press(row(menu.cloudServerType, menu.cloudSupabase));
  await visit.press(page.getByRole('switch', { name: menu.enableEncrypt }));
  const dialog = page.getByRole('dialog');
  await dialog.waitFor();
  await visit.look('question before encryption');
  // Turning on the switch only asks. Encryption starts with the button of the same name in the
  // dialog.
  await visit.press(visit.button(menu.enableEncrypt, dialog));
  await visit.button(menu.withoutSecret, dialog).waitFor();
  await visit.look('offer of the secret');
  await visit.press(visit.button(menu.clickToCopySecret, dialog));
  await visit.see('secret', words.message.copy.success);
  await visit.goBack();
  await logOut();
  await visit.press(signIn.withEmail);
  await visit.press(signIn.buttonText);
  await visit.button(signUp.title).waitFor();
  await visit.look('email and password');
  // The account was made with `plum jam`, so this one is refused and the form stays open for the
  // right one.
  await enter('cherry jam');
  await visit.press(signIn.buttonText);
  await visit.see('wrong password', signIn.wrongPassword);
  await enter('plum jam');
  await visit.press(signIn.buttonText);
  // The right password isn't enough for an encrypted account on a new sign-in: the field for the
  // secret comes before the home.
  await field(menu.inputTextFieldHint).waitFor();
  await visit.look('question for the secret');
  await field(menu.inputTextFieldHint).fill('not this one');
  await visit.press(words.button.ok);
  await visit.see('wrong secret', say("This isn't the secret of your account."));
}
