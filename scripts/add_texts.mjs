/**
 * Puts new texts, or other ones for old names, into the files of all languages:
 *   node scripts/add_texts.mjs new.json
 * where new.json has them by language: {"en": {"button.pin": "Pin"}, "de-DE": {"button.pin": "Anheften"}, …}.
 * A name without such a group is a text of the core: what it says in English.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './project.mjs';

/** The texts with one more, which stands where the alphabet has it. */
export function withText(texts, [name, ...inGroup], text) {
  const former = Object.hasOwn(texts, name) ? texts[name] : undefined;
  const isGroup = inGroup.length > 0;
  if (former !== undefined && isGroup !== (typeof former === 'object')) {
    throw new Error(`"${name}" is a ${isGroup ? 'text' : 'group'} already.`);
  }
  const added = isGroup ? withText(former ?? {}, inGroup, text) : text;
  if (former !== undefined) return { ...texts, [name]: added };
  const entries = Object.entries(texts);
  const next = entries.findIndex(([other]) => other > name);
  return Object.fromEntries(entries.toSpliced(next < 0 ? entries.length : next, 0, [name, added]));
}

if (process.argv[1] === import.meta.filename) {
  const read = (path) => JSON.parse(readFileSync(path, 'utf8'));
  const files = new Map();
  for (const [locale, texts] of Object.entries(read(process.argv[2]))) {
    for (const [name, text] of Object.entries(texts)) {
      const isGrouped = /^\w+(\.\w+)+$/.test(name);
      const path = join(root, isGrouped ? 'assets/translations' : 'local_core/texts', `${locale}.json`);
      files.set(path, withText(files.get(path) ?? read(path), isGrouped ? name.split('.') : [name], text));
    }
  }
  // Nothing is written before all of it could be read.
  for (const [path, texts] of files) writeFileSync(path, `${JSON.stringify(texts, null, 2)}\n`);
}
