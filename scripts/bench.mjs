/*
 * Loads each chosen file through Vite, calls its default export for a list of figures, and prints
 * each one beside its limit, if it has one. The packages have to be ensured first, so Vite is
 * imported dynamically after that and not at the top.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { ensureChromium } from './chromium.mjs';
import { ensurePackages, root } from './project.mjs';

// Runs the measurements in bench/, or those whose names contain one of the arguments, and prints a table.
const chosen = process.argv.slice(2);
ensurePackages();
process.env.CHROMIUM = ensureChromium();
const { runnerImport } = await import('vite');
const { alias } = (await runnerImport(join(root, 'vite.shared.ts'))).module;

const files = readdirSync(join(root, 'bench'))
  .filter((name) => name.endsWith('.bench.ts'))
  .filter((name) => chosen.length === 0 || chosen.some((part) => name.includes(part)));

let exceeded = 0;
for (const file of files) {
  console.log(`\n${file.replace('.bench.ts', '').replaceAll('_', ' ')}`);
  const { module } = await runnerImport(join(root, 'bench', file), {
    configFile: false,
    root,
    logLevel: 'error',
    resolve: { alias },
  });
  for (const { name, value, unit, limit } of await module.default()) {
    const kept =
      limit === undefined
        ? ''
        : value <= limit
          ? `  (at most ${limit}: kept)`
          : `  (at most ${limit}: EXCEEDED)`;
    if (limit !== undefined && value > limit) exceeded += 1;
    // Large figures are rounded and grouped, small ones keep three digits: 1234.6 gives 1,235 and
    // 0.01234 gives 0.0123.
    const figure = value >= 100 ? Math.round(value).toLocaleString('en') : value.toPrecision(3);
    console.log(`  ${name.padEnd(64)} ${figure.padStart(10)} ${unit}${kept}`);
  }
}
if (exceeded) console.log(`\n${exceeded} limits exceeded.`);
// Ends with success even when limits were exceeded; they are only reported.
process.exit(0);
