import { rmSync } from 'node:fs';
import type { TestProject } from 'vitest/node';
import { Phone } from './phone.ts';
import { serveBuiltApp } from './serve_app.ts';
import { settled } from './settled.ts';

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the built app is served. */
    address: string;
    /** The folder with the files of the built app. Nobody changes them: others are using them. */
    builtApp: string;
    /** What the browser of a phone has stored on which somebody is at home. */
    profileAtHome: string;
  }
}

/** One built app serves all journeys of a test run, and one first start is enough for most of them. */
export default async function setUp(project: TestProject): Promise<() => Promise<void>> {
  const app = await serveBuiltApp();
  const profile = await startOnce(app.address);
  project.provide('address', app.address);
  project.provide('builtApp', app.folder);
  project.provide('profileAtHome', profile);
  return async () => {
    rmSync(profile, { recursive: true, force: true });
    await app.close();
  };
}

/** Starts the app on a new phone and switches the phone off. Gives what it has stored. */
async function startOnce(address: string): Promise<string> {
  const phone = await Phone.unpack();
  const { page } = phone;
  await page.goto(address);
  await page.getByRole('button', { name: 'Start without an account' }).tap();
  await page.getByRole('treeitem', { name: 'Getting started' }).waitFor();
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
  await settled(page);
  await phone.context.close();
  return phone.profile;
}
