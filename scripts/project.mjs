import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** Installs the project's packages when they aren't those of the lock file. */
export function ensurePackages() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`Node.js 20.19 or later is needed; this is ${process.versions.node}.`);
    process.exit(1);
  }
  if (arePackagesThere()) return;
  console.log('Installing packages …');
  run('npm', ['ci']);
}

function arePackagesThere() {
  const packagesIn = (path) =>
    existsSync(join(root, path)) ? JSON.parse(readFileSync(join(root, path), 'utf8')).packages : {};
  const { '': _, ...wanted } = packagesIn('package-lock.json');
  // npm writes this list last, at the end of every install.
  const installed = packagesIn('node_modules/.package-lock.json');
  return (
    Object.keys(installed).every((path) => path in wanted) &&
    // Optional ones are for other systems.
    Object.entries(wanted).every(([path, { version, optional }]) =>
      path in installed ? installed[path].version === version : optional,
    )
  );
}

/** Runs a command in the project's folder to its end; ends this process when it fails. */
export function run(command, args, options = {}) {
  const { status, error } = spawnSync(command, args, {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
    ...options,
  });
  if (error) console.error(error.message);
  if (status !== 0) process.exit(status ?? 1);
}

const tool = (name) => join(root, 'node_modules', '.bin', name);

/** Runs one of the project's own tools, such as vite, to its end. */
export const runTool = (name, args, options) => run(tool(name), args, options);

/** Runs one of them and a script beside it. As soon as one fails, the other ends, and this process with them. */
export async function runBeside(script, name, args) {
  const options = { cwd: root, stdio: 'inherit', shell: process.platform === 'win32' };
  const both = [spawn('node', [script], options), spawn(tool(name), args, options)];
  const ends = both.map(async (child) => {
    const [status] = await once(child, 'exit');
    if (status === 0) return;
    for (const other of both) other.kill();
    process.exit(status ?? 1);
  });
  await Promise.all(ends);
}
