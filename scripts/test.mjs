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
// Days and numbers are written as on the device; here it is an American one.
runTool('vitest', ['run', ...chosen], { env: { ...process.env, LC_ALL: 'en_US.UTF-8' } });
if (!findFirefox()) console.log('Firefox isn’t installed: the journeys in it were left out.');
