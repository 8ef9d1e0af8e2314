/*
 * Guards the stylesheets under `src` against nested print rules. A small scanner walks a sheet
 * brace by brace and keeps a stack of the open rules, and the test tries it on two known bad
 * sheets before it reads the real ones.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const source = join(import.meta.dirname, '../..');

/** The rules for paper that stand within others, or have others in them. */
function nestedIn(sheet: string): string[] {
  const found: string[] = [];
  const open: string[] = [];
  for (const [, head = '', sign] of sheet.replace(/\/\*.*?\*\//gs, '').matchAll(/([^{};]*)([{};])/g)) {
    if (sign === '{') open.push(head.trim());
    else if (sign === '}') open.pop();
    if (sign !== '{') continue;
    const paper = open.findIndex((rule) => /^@media\b.*\bprint\b/.test(rule));
    if (paper > 0 || (paper === 0 && open.length > 2)) found.push(open.join(' { '));
  }
  return found;
}

test('no rule for paper stands within another one: WebKit passes over it, and prints a single sheet', () => {
  expect(nestedIn('@media print { a { color: red; &:hover { color: blue } } }')).toHaveLength(1);
  expect(nestedIn('a { color: red; @media print { color: blue } }')).toHaveLength(1);
  const sheets = readdirSync(source, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.css'))
    .map((name) => [name, readFileSync(join(source, name), 'utf8')] as const);
  expect(sheets.filter(([, sheet]) => sheet.includes('@media print')).length).toBeGreaterThan(5);
  for (const [name, sheet] of sheets) expect(nestedIn(sheet), name).toEqual([]);
});
