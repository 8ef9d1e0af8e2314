import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { RealBrowser, serveCorePage } from '../local_core/testing/real_browser.ts';

/**
 * Runs `work` in a page that has `window.WorkerCore`, the core in its worker. The browser's profile stays as
 * long as that: in a throw-away one a commit takes six times as long.
 */
export async function inCoreBrowser<Result>(work: () => Promise<Result>): Promise<Result> {
  const corePage = await serveCorePage();
  const profile = mkdtempSync(join(tmpdir(), 'core-bench-'));
  const browser = await RealBrowser.open(profile, corePage.address);
  try {
    return (await browser.page.evaluate(work)) as Result;
  } finally {
    await browser.kill();
    await corePage.close();
    rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
  }
}
