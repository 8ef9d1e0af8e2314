import { existsSync } from 'node:fs';
import { findProgram, installPackages } from './programs.mjs';

/** The system's Firefox: the one that FIREFOX names, else the first on the PATH, else undefined. */
export function findFirefox() {
  const chosen = process.env.FIREFOX;
  if (chosen) return existsSync(chosen) ? chosen : undefined;
  return findProgram(['firefox-esr', 'firefox'], ['/Applications/Firefox.app/Contents/MacOS/firefox']);
}

/** Installs Firefox where it is missing and can be installed without asking. */
export function installFirefox() {
  if (!process.env.FIREFOX && !findFirefox()) installPackages('firefox-esr');
}
