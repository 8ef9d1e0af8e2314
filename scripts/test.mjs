import { ensureChromium } from './chromium.mjs';
import { ensurePackages, run, runTool } from './project.mjs';

// With arguments: just the tests that they name, as in `npm test -- delta`.
const chosen = process.argv.slice(2);
ensurePackages();
ensureChromium();
if (chosen.length === 0) run('node', ['scripts/check.mjs']);
runTool('vitest', ['run', ...chosen]);
