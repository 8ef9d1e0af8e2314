import { createHash } from 'node:crypto';
import { copyFileSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, sep } from 'node:path';
import type { Plugin } from 'vite';

/**
 * Builds the service worker that keeps the app on the device, and what lets simple servers answer each
 * address with the app: they look for a 404.html.
 */
export const offlineFiles = (): Plugin => ({
  name: 'offline-files',
  apply: 'build',
  writeBundle({ dir }) {
    copyFileSync(join(dir!, 'index.html'), join(dir!, '404.html'));
    writeAppFiles(dir!);
  },
});

const serviceWorker = 'service_worker.js';

/** Not part of the running app: only servers, the browser's installer and its tools ask for them. */
const isLeftOut = (path: string) =>
  path === serviceWorker || /^404\.html$|^icons\/.*png$|\.(map|webmanifest)$/.test(path);

/** Not everybody needs these, so each is kept on a device once it has been chosen there. */
export const isChosen = (path: string) => /^(assets\/)?(language|font)-/.test(path);

/** Tells the service worker which files make up the app, and what each must contain. */
export function writeAppFiles(folder: string): void {
  const paths = readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) =>
      join(entry.parentPath, entry.name)
        .slice(folder.length + 1)
        .replaceAll(sep, '/'),
    )
    .filter((path) => !isLeftOut(path))
    .sort();
  const hash = (content: string | Buffer) => createHash('sha256').update(content).digest('base64');
  const hashesOf = (paths: readonly string[]) =>
    Object.fromEntries(paths.map((path) => [`/${path}`, `sha256-${hash(readFileSync(join(folder, path)))}`]));
  const files = {
    hashes: hashesOf(paths.filter((path) => !isChosen(path))),
    chosen: hashesOf(paths.filter(isChosen)),
  };
  const version = hash(JSON.stringify(files));
  const file = join(folder, serviceWorker);
  // The first line is this list; a folder that has changed can be listed anew.
  const program = readFileSync(file, 'utf8').replace(/^const appFiles = .*\n/, '');
  writeFileSync(file, `const appFiles = ${JSON.stringify({ version, ...files })};\n${program}`);
}
