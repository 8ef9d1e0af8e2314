import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ensurePackages, root, runTool } from './project.mjs';

// Writes proto/generated/ from the .proto files. With --check nothing is written: it fails when that is due.
ensurePackages();
const target = join(root, 'proto', 'generated');
if (!process.argv.includes('--check')) {
  rmSync(target, { recursive: true, force: true });
  runTool('buf', ['generate', 'proto', '--template', 'proto/buf.gen.yaml', '--output', target]);
} else {
  const fresh = mkdtempSync(join(tmpdir(), 'proto-'));
  runTool('buf', ['generate', 'proto', '--template', 'proto/buf.gen.yaml', '--output', fresh]);
  const read = (folder, name) => (existsSync(join(folder, name)) ? readFileSync(join(folder, name), 'utf8') : '');
  const names = new Set([...readdirSync(fresh), ...(existsSync(target) ? readdirSync(target) : [])]);
  const stale = [...names].filter((name) => read(fresh, name) !== read(target, name));
  rmSync(fresh, { recursive: true });
  if (stale.length > 0) {
    console.error(`Generated messages are out of date (${stale.join(', ')}). Run: npm run proto`);
    process.exit(1);
  }
}
