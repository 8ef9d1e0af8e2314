import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type english from '../assets/translations/en.json';

/** What stands on a phone in some language: the texts of the app, and what the core says for its English ones. */
export function wordsOf(locale: string): { app: typeof english; say: (english: string) => string } {
  const read = (path: string) => {
    const file = join(import.meta.dirname, '..', path, `${locale}.json`);
    return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {};
  };
  const core = read('local_core/texts');
  return { app: read('assets/translations'), say: (english) => core[english] ?? english };
}
