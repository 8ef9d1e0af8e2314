import { existsSync } from 'node:fs';
import { findProgram, installPackages } from './programs.mjs';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];
const usual = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
];

/** The system's Chromium: the one that CHROMIUM names, else the first on the PATH, else undefined. */
export function findChromium() {
  const chosen = process.env.CHROMIUM;
  if (chosen) return existsSync(chosen) ? chosen : undefined;
  return findProgram(names, usual);
}

/** Finds Chromium, installs it where that is possible without asking, else says what to install and stops. */
export function ensureChromium() {
  const found = findChromium();
  if (found) return found;
  if (!process.env.CHROMIUM) installPackages('chromium');
  const installed = findChromium();
  if (installed) return installed;
  console.error('Chromium is missing: install it, or set CHROMIUM to the path of the browser.');
  process.exit(1);
}
