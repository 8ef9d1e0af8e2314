import { existsSync } from 'node:fs';
import { findProgram, installPackages } from './programs.mjs';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];
const windowless = 'chromium-headless-shell';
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

/**
 * For journeys, which need a browser each: the same Chromium without any window takes a quarter less work. Where it is
 * missing, and for who names another by CHROMIUM, it is the usual one.
 */
export function findWindowless() {
  return (!process.env.CHROMIUM && findProgram([windowless])) || findChromium();
}

/** Installs it where that is possible without asking. */
export function installWindowless() {
  if (!process.env.CHROMIUM && !findProgram([windowless])) installPackages(windowless);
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
