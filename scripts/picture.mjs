/*
 * Makes sure of packages and browser, then has Vite load take_picture.ts with the project's
 * aliases and runs its default export.
 */
import { join } from 'node:path';
import { ensureChromium } from './chromium.mjs';
import { ensurePackages, root } from './project.mjs';

// Takes the README's picture anew, from the built app.
ensurePackages();
process.env.CHROMIUM = ensureChromium();
/**
 * Imported only here, since ensurePackages may just have installed it.
 */
const { runnerImport } = await import('vite');
const { alias } = (await runnerImport(join(root, 'vite.shared.ts'))).module;
const { module } = await runnerImport(join(root, 'docs/picture/take_picture.ts'), {
  configFile: false,
  root,
  logLevel: 'error',
  resolve: { alias },
});
await module.default();
process.exit(0);
