// Checks who imports whom. The rooms stand in layers: each may import from the layers below it and
// from the rooms named before it in its own layer, never the other way round.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative, resolve, sep } from 'node:path';
import { root } from './project.mjs';

const layers = [
  ['proto'],
  ['src/base'],
  ['src/bridge/protocol', 'src/bridge'],
  ['src/platform'],
  ['src/editor/core', 'src/editor/formats'],
  ['src/ui_kit'],
  ['src/editor/services', 'src/editor/commands'],
  ['src/user', 'src/settings', 'src/workspace'],
  ['src/notifications'],
  ['src/database', 'src/document'],
  ['src/mobile'],
  ['src/startup'],
  // Last: screens know no particular core, and speak to it through the bridge.
  ['local_core'],
];

/** What a room may use beyond its layer's right, or less than that. */
const onlyFrom = {
  local_core: ['proto', 'src/base', 'src/bridge/protocol', 'src/editor/core'],
  'src/editor/core': ['src/base'],
};

const rooms = layers.flat();
const roomOf = (path) => rooms.find((room) => path === room || path.startsWith(`${room}/`));

function findWrongArrows(files) {
  const wrong = [];
  for (const { path, text } of files) {
    const from = roomOf(path);
    if (!from || /\.(test|gallery)\.tsx?$|\/testing\//.test(path)) continue;
    for (const target of importsOf(text)) {
      const to = roomOf(placeOf(target, path) ?? '');
      if (!to || to === from) continue;
      const allowed = onlyFrom[from]?.includes(to) ?? rooms.indexOf(to) < rooms.indexOf(from);
      if (!allowed) wrong.push({ path, target, from, to });
    }
  }
  return wrong;
}

const importsOf = (text) =>
  [...text.matchAll(/(?:\bfrom\s*|\bimport\s*\(?\s*|new URL\(\s*)(['"])([^'"\n]+)\1/g)].map(
    (match) => match[2],
  );

/** The imported file's path inside the project; undefined for packages. */
function placeOf(target, importer) {
  if (target.startsWith('~proto/')) return `proto/generated/${target.slice(7)}`;
  if (target.startsWith('~/')) return `src/${target.slice(2)}`;
  if (target.startsWith('.')) {
    return relative(root, resolve(root, dirname(importer), target))
      .split(sep)
      .join('/');
  }
}

function* sourcesIn(folder) {
  for (const entry of readdirSync(join(root, folder), { withFileTypes: true })) {
    const path = `${folder}/${entry.name}`;
    if (entry.isDirectory()) yield* sourcesIn(path);
    else if (/\.tsx?$/.test(entry.name)) yield { path, text: readFileSync(join(root, path), 'utf8') };
  }
}

if (process.argv[1] === import.meta.filename) {
  const wrong = findWrongArrows([...sourcesIn('src'), ...sourcesIn('local_core')]);
  for (const { path, target, from, to } of wrong) {
    console.error(
      `${path} imports ${target}: ${from}/ may not use ${to}/. ` +
        `Turn it round: declare in ${from}/ what it needs as an interface, and let ${to}/ or src/startup/ hand it in.`,
    );
  }
  if (wrong.length) process.exit(1);
  console.log('The arrows between the rooms are right.');
}
