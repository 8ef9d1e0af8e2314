// Looks for what the guides name and the project no longer has: links, files, and names in the code.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { basename, dirname, join, normalize } from 'node:path';
import { root } from './project.mjs';

const folders = [
  'assets',
  'bench',
  'cloud_stand_in',
  'docs',
  'journeys',
  'local_core',
  'proto',
  'scripts',
  'src',
];
/** Files that a guide makes up, or that aren't the project's. */
const examples = /(^|\/)(x\..*|remark.*|shortcuts\.json|new\.json|404\.html|gallery\.html)$/;

const files = [...readdirSync(root), ...folders.flatMap(filesIn)];
const read = (path) => readFileSync(join(root, path), 'utf8');
const words = new Set(
  files
    .filter((path) => /\.(tsx?|mjs|css|proto)$/.test(path))
    .flatMap((path) => read(path).match(/\w+/g) ?? []),
);

function filesIn(folder) {
  return readdirSync(join(root, folder), { recursive: true }).map((name) => `${folder}/${name}`);
}

function* lostIn(guide) {
  for (const [, imported] of read(guide).matchAll(/ from '~\/(.+)'/g)) {
    if (!existsSync(join(root, 'src', imported))) yield imported;
  }
  const text = read(guide).replace(/```.*?```/gs, '');
  for (const [, link] of text.matchAll(/\]\(([^)#]+)/g)) {
    if (!link.includes(':') && !existsSync(join(root, dirname(guide), link))) yield link;
  }
  for (const [, name] of text.matchAll(/`([^`\n]+)`/g)) {
    if (/^[\w./-]+\.(tsx?|mjs|css|proto|json|html)$/.test(name)) {
      const isThere = (path) =>
        path === normalize(join(dirname(guide), name)) || `/${path}`.endsWith(`/${name}`);
      if (!examples.test(name) && !files.some(isThere)) yield name;
    }
    // With a capital inside it is no mere word, wherever it stands.
    const [, called] = /^(\w*[a-z][A-Z]\w*)(\(.*)?$/.exec(name) ?? [];
    if (called && !words.has(called)) yield called;
  }
}

for (const guide of files.filter((path) => basename(path).endsWith('.md'))) {
  for (const lost of lostIn(guide)) {
    console.log(`${guide} names ${lost}, which isn't there.`);
    process.exitCode = 1;
  }
}
