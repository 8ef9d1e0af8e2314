import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ensurePackages, root, runTool } from './project.mjs';

// Writes proto/generated/ from the .proto files. With --check nothing is written: it fails when that is due.
ensurePackages();
const target = join(root, 'proto', 'generated');
const fresh = mkdtempSync(join(tmpdir(), 'proto-'));
runTool('buf', ['generate', 'proto', '--template', 'proto/buf.gen.yaml', '--output', fresh]);

const read = (folder, name) =>
  existsSync(join(folder, name)) ? readFileSync(join(folder, name), 'utf8') : '';
mkdirSync(target, { recursive: true });
const names = new Set([...readdirSync(fresh), ...readdirSync(target)]);
const stale = [...names].filter((name) => read(fresh, name) !== read(target, name));

if (process.argv.includes('--check')) {
  if (stale.length > 0) {
    console.error(`Generated messages are out of date (${stale.join(', ')}). Run: npm run proto`);
    process.exitCode = 1;
  }
} else {
  for (const name of stale) {
    const text = read(fresh, name);
    if (text) writeFileSync(join(target, name), text);
    else rmSync(join(target, name));
  }
}
rmSync(fresh, { recursive: true });
