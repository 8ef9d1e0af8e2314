/*
 * Builds documents from stored blocks whose lists of children contradict each other, and checks
 * the tree that comes out: loops, repeated and unknown ids must leave each block in one place, and
 * extreme depth must not stop a page from opening.
 */
import { describe, expect, test } from 'vitest';
import type { Node } from '~/editor/core/node.ts';
import { documentFromData } from './document_from_data.ts';
import { type StoredBlock, storedPage } from './testing/stored_page.ts';

/** "a(b c) d": b and c lie in a. */
const shown = ({ children }: Node): string =>
  children.map((node) => (node.childAt(0) ? `${node.id}(${shown(node)})` : node.id)).join(' ');

const rootOf = (blocks: Record<string, StoredBlock>) => documentFromData(storedPage(blocks)).root;

describe('each block has one place', () => {
  // Each of b0 to b29 lists the next one twice. If both entries were followed, b30 would come up 2
  // to the power of 30 times, over a billion.
  const twiceEach = Array.from({ length: 30 }, (_, n) => [`b${n}`, { children: [`b${n + 1}`, `b${n + 1}`] }]);
  test.each<[string, Record<string, StoredBlock>, string | RegExp]>([
    ['where one lists itself', { page: { children: ['a'] }, a: { children: ['a', 'b'] }, b: {} }, 'a(b)'],
    [
      'where two list each other, and the page',
      { page: { children: ['a'] }, a: { children: ['b'] }, b: { children: ['a', 'page'] } },
      'a(b)',
    ],
    [
      'where thirty are listed twice each',
      { page: { children: ['b0'] }, ...Object.fromEntries(twiceEach), b30: {} },
      /^b0\(b1\(.*b29\(b30\)+$/,
    ],
    [
      'the highest one',
      { page: { children: ['a', 'b'] }, a: { children: ['b', 'c'] }, b: {}, c: {} },
      'a(c) b',
    ],
    ['under any name', { page: { children: ['constructor', 'toString', 'a'] }, a: {} }, 'a'],
  ])('%s', (_, blocks, tree) => {
    expect(shown(rootOf(blocks))).toMatch(tree);
  });
});

test('an endless chain of blocks opens', () => {
  const chain = Array.from({ length: 50_000 }, (_, n) => [`b${n}`, { children: [`b${n + 1}`] }]);
  const root = rootOf({ page: { children: ['b0', 'after'] }, ...Object.fromEntries(chain), after: {} });
  expect(root.children.map(({ id }) => id)).toEqual(['b0', 'after']);
  // toJson and JSON.stringify have to get through the depth that is left without running out of
  // stack.
  expect(JSON.stringify(root.toJson()).length).toBeGreaterThan(1000);
});
