import { join } from 'node:path';
import { ensureChromium } from './chromium.mjs';
import { ensurePackages, root } from './project.mjs';

// Takes pictures of every screen into .screens/, or of those that are named: npm run screens -- home 360 ar-SA
ensurePackages();
process.env.CHROMIUM = ensureChromium();
const { runnerImport } = await import('vite');
const { module } = await runnerImport(join(root, 'journeys/screens/photograph.ts'), {
  configFile: false,
  root,
  logLevel: 'error',
});
await module.default(process.argv.slice(2));
process.exit(0);
