import { ensureChromium, installWindowless } from './chromium.mjs';
import { findFirefox, installFirefox } from './firefox.mjs';
import { ensurePackages, runBeside, runTool } from './project.mjs';
import { hasWebKit, installWebKit } from './webkit.mjs';

// With arguments: just the tests that they name, as in `npm test -- delta`.
const chosen = process.argv.slice(2);
ensurePackages();
ensureChromium();
// Only CI has to test in Firefox and WebKit, and as quickly as it can. On other machines they are optional.
if (process.env.CI) {
  installWindowless();
  installFirefox();
  installWebKit();
}
// Days and numbers are written as on the device; here it is an American one.
process.env.LC_ALL = 'en_US.UTF-8';
if (chosen.length > 0) runTool('vitest', ['run', ...chosen]);
// The tests begin with building the app for the journeys: meanwhile there is time for the checks.
else await runBeside('scripts/check.mjs', 'vitest', ['run']);
if (!findFirefox()) console.log('Firefox isn’t installed: the journeys in it were left out.');
if (!hasWebKit()) console.log('WebKit isn’t installed: the journeys in it were left out.');
