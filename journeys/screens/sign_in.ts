/*
 * Goes through the sign-in screen and what can go wrong there, in one unbroken chain: a sign-in
 * that is cancelled, a server that is away or slow, a change of server, and a workspace that the
 * core won't give. Each trouble is set up just before the press that runs into it. The troubles of
 * the server are undone before the next step, which needs the server again.
 */
import type { CloudServer } from '../../cloud_stand_in/server/cloud_server.ts';
import { ErrorCode } from '../../proto/generated/envelope_pb.ts';
import { makeCoreRefusable, refuse } from '../refusing_core.ts';
import type { Visit } from './visit.ts';

/** The ways in, all that stands in them, and what people may settle before. */
export async function signIn(visit: Visit, server: CloudServer): Promise<void> {
  const { page, words } = visit;
  const { signIn, signUp, settings, workspace } = words;
  const google = visit.button(signIn.LogInWithGoogle);

  await google.waitFor();
  await visit.look('ways to sign in');
  await makeCoreRefusable(page);
  await visit.press(google);
  await visit.press(page.getByRole('link', { name: 'Cancel' }));
  await visit.see('turned back', signIn.notFinished);
  await server.goOffline();
  await visit.press(google);
  await visit.see('server out of reach', signIn.offline);
  await server.goOnline();
  // The server takes its time.
  await page.route(`${server.address}/`, () => {});
  await visit.press(google);
  await visit.see('on the way', signIn.signingInText);
  // The request never gets an answer, so the walk has to leave the waiting screen by itself.
  await visit.goBack();
  // Without this, requests for the server's root would go on hanging, also after its address is
  // entered below.
  await page.unroute(`${server.address}/`);

  await visit.press(settings.title);
  await page.getByRole('heading', { name: settings.menu.cloudVelquistSelfHost }).waitFor();
  await visit.look('settings before the sign-in');
  await visit.press(settings.menu.cloudURL);
  await page.getByRole('dialog').waitFor();
  await visit.look('own server');
  await page.getByRole('textbox').fill('http://notes.winter-family.example');
  await visit.press(settings.menu.restartApp);
  await visit.see('own server refused', settings.menu.openCloudURL);
  // The refusal leaves the dialog open, so the same text box takes the second address.
  await page.getByRole('textbox').fill(server.address);
  await visit.press(settings.menu.restartApp);
  await google.waitFor();
  await visit.press(settings.title);
  await visit.see('way back to the own cloud', settings.menu.cloudVelquistAgain);
  await visit.goBack();

  const setting = 'GetCurrentWorkspaceSetting';
  // Set before the button is pressed, since the press makes the app ask for this setting. The
  // error decides the screen: this one leads to the choice of a workspace, the next to the offer
  // to reset it.
  await refuse(page, setting, ErrorCode.RecordNotFound);
  await visit.press(signIn.loginStartWithAnonymous);
  await visit.see('choice of a workspace', workspace.chooseWorkspace);
  await refuse(page, setting, ErrorCode.WorkspaceDataNotSync);
  await visit.press(signUp.getStartedText);
  await visit.button(workspace.reset).waitFor();
  await visit.look('workspace that can’t be read');
  await visit.peek('reset', workspace.reset);
}
