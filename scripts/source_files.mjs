import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './project.mjs';

/** The TypeScript files that go into the app: no tests, no gallery pages. */
export function sourceFiles(folder = 'src') {
  return readdirSync(join(root, folder), { recursive: true })
    .filter((name) => /\.tsx?$/.test(name) && !/\.(test|gallery)\.tsx?$/.test(name))
    .map((name) => join(root, folder, name));
}
