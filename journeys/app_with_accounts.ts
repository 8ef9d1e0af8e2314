import type { Page } from 'playwright-core';
import { CloudServer } from '../cloud_stand_in/server/cloud_server.ts';
import type { Person } from '../cloud_stand_in/server/people.ts';
import { type BuiltApp, serveBuiltApp } from './serve_app.ts';

/** Builds and serves the app with accounts. `cloud` is the address of the one that people can sign in to. */
export const serveAppWithAccounts = (cloud = 'https://cloud.example'): Promise<BuiltApp> =>
  serveBuiltApp(0, { VITE_CLOUD_CORE: 'cloud_stand_in/worker.ts', VITE_CLOUD_BASE_URL: cloud });

/** Opens the app for the first time. `preferences` stand for settings that were chosen before. */
export async function openWith(
  page: Page,
  address: string,
  preferences: Readonly<Record<string, string>>,
): Promise<void> {
  await page.goto(`${address}/manifest.webmanifest`);
  await page.evaluate((preferences) => {
    for (const [key, value] of Object.entries(preferences)) localStorage.setItem(`preferences.${key}`, value);
  }, preferences);
  await page.goto(address);
}

/** Opens the app for the first time with a cloud that nobody else uses. */
export async function withCloud(
  page: Page,
  address: string,
  use: (cloud: CloudServer) => Promise<void>,
): Promise<void> {
  const cloud = await CloudServer.open();
  try {
    await openWith(page, address, { kCloudType: '2', kVelquistCloudBaseURL: cloud.address });
    await use(cloud);
  } finally {
    await cloud.goOffline();
  }
}

/** The link back into the app that ends a sign-in, as an attacker could send it to somebody else. */
export async function linkOf({ uuid }: Person, cloud: CloudServer, app: string): Promise<string> {
  const values = { provider: 'google', person: uuid, redirect_to: `${app}/login-callback` };
  const page = `${cloud.address}/gotrue/authorize?${new URLSearchParams(values)}`;
  return (await fetch(page, { redirect: 'manual' })).headers.get('location')!;
}
