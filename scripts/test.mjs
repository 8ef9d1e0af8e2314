import { ensureChromium } from './chromium.mjs';
import { findFirefox, installFirefox } from './firefox.mjs';
import { ensurePackages, run, runTool } from './project.mjs';

// With arguments: just the tests that they name, as in `npm test -- delta`.
const chosen = process.argv.slice(2);
ensurePackages();
ensureChromium();
// Who lands a change tests it in Firefox, too. Elsewhere nobody has to have it.
if (process.env.CI) installFirefox();
if (chosen.length === 0) run('node', ['scripts/check.mjs']);
runTool('vitest', ['run', ...chosen]);
if (!findFirefox()) console.log('Firefox isn’t installed: the journeys in it were left out.');
