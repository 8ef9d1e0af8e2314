import react from '@vitejs/plugin-react';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';
import { findChromium } from './scripts/chromium.mjs';
import { alias } from './vite.shared.ts';

/**
 * Three kinds of test, told apart by their file name:
 *   x.test.ts          under Node
 *   x.browser.test.ts  in real Chromium (also .tsx)
 *   x.journey.test.ts  the built app, driven from outside in real Chromium
 */
const shared = { resolve: { alias } };
/** Only what hangs fails by them, however slow and busy the machine is; speed is measured in bench/. */
const longest = 600_000;
const forAll = {
  // Tests that leave something to chance begin with it, and say so when they fail.
  provide: { seed: Number(process.env.SEED) || Math.floor(Math.random() * 2 ** 31) },
  testTimeout: longest,
  hookTimeout: longest,
  expect: { poll: { timeout: longest / 5 } },
};

/**
 * On a new machine, as on CI, the largest files begin first. The walk through all screens takes longest, and its file is
 * small: it would begin last, and go on when all others have ended.
 */
class WalkFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const isWalk = ({ moduleId }: TestSpecification) => moduleId.endsWith('/screens.journey.test.ts');
    return (await super.sort(files)).sort((a, b) => Number(isWalk(b)) - Number(isWalk(a)));
  }
}

export default defineConfig({
  ...shared,
  test: {
    sequence: { sequencer: WalkFirst },
    // Half of the cores for the tests under Node, half for those in Chromium beside them.
    maxWorkers: '50%',
    // Read here only, also for the tests in Chromium.
    browser: { connectTimeout: longest },
    projects: [
      {
        ...shared,
        test: {
          name: 'node',
          environment: 'node',
          ...forAll,
          include: ['{src,local_core,proto,scripts}/**/*.test.{ts,tsx}'],
          exclude: ['**/*.browser.test.*', '**/node_modules/**'],
        },
      },
      {
        ...shared,
        plugins: [react()],
        optimizeDeps: {
          exclude: ['@sqlite.org/sqlite-wasm'],
          // What only a worker imports, or what comes with a paste, would be found in the middle of the tests.
          entries: [
            'src/document/blocks/code/highlight_code_worker.ts',
            'src/editor/formats/html/parse_html.ts',
          ],
        },
        worker: { format: 'es' as const },
        test: {
          name: 'chromium',
          ...forAll,
          maxWorkers: '50%',
          include: ['{src,local_core}/**/*.browser.test.{ts,tsx}'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            viewport: { width: 375, height: 812 },
            provider: playwright({ launchOptions: { executablePath: findChromium(), timeout: longest } }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
      {
        ...shared,
        test: {
          name: 'journeys',
          environment: 'node',
          // They come when the others are done, since each of them needs a browser of its own.
          sequence: { groupOrder: 1 },
          maxWorkers: '90%',
          maxConcurrency: 10,
          include: ['journeys/**/*.journey.test.ts'],
          globalSetup: ['journeys/set_up.ts'],
          ...forAll,
        },
      },
    ],
  },
});
