import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { writeAppFiles } from '../vite.offline.ts';

/** What a release differs in from the built app. */
interface Differences {
  /** For whole files, by the start of their name: what they hold instead. */
  files?: Readonly<Record<string, string>>;
  /** Put into the page, before everything else that it loads. */
  html?: string;
  /** The service worker, in place of the built one. */
  worker?: string;
}

/** Releases of the app, made of copies of the one that was built. */
export class Releases {
  readonly #builtApp: string;
  readonly #folder = mkdtempSync(join(tmpdir(), 'nuvex-releases-'));

  constructor(builtApp: string) {
    this.#builtApp = builtApp;
  }

  /** The page says its name; all programs are named anew, as by a build in which everything has changed. */
  make(name: string, { files = {}, html = '', worker }: Differences = {}): string {
    const folder = join(this.#folder, name);
    cpSync(this.#builtApp, folder, { recursive: true, filter: (path) => !path.endsWith('.map') });
    const assets = readdirSync(join(folder, 'assets'));
    const newNames = new Map(assets.map((asset) => [asset, asset.replace(/(?=\.\w+$)/, `-${name}`)]));
    const rename = (text: string) =>
      text.replace(/[\w-][\w.-]*\.(js|css|wasm|woff2)\b/g, (old) => newNames.get(old) ?? old);
    for (const [old, asset] of newNames) {
      const path = join(folder, 'assets', asset);
      renameSync(join(folder, 'assets', old), path);
      const [, other] = Object.entries(files).find(([start]) => asset.startsWith(start)) ?? [];
      if (/\.(js|css)$/.test(asset)) writeFileSync(path, other ?? rename(readFileSync(path, 'utf8')));
    }
    const page = join(folder, 'index.html');
    const text = rename(readFileSync(page, 'utf8'));
    writeFileSync(page, text.replace('<title>', `<meta name="release" content="${name}" />${html}$&`));
    if (worker) writeFileSync(join(folder, 'service_worker.js'), worker);
    writeAppFiles(folder);
    return folder;
  }

  throwAway(): void {
    rmSync(this.#folder, { recursive: true, force: true });
  }
}
