/*
 * Checks the labels of numbered items on small trees built by hand: how a run counts, how it
 * follows changes among the siblings, and how the form of the number changes with depth.
 */
import { describe, expect, test } from 'vitest';
import { Node } from '~/editor/core/node.ts';
import { numberedListLabel } from './numbered_list_label.ts';

/**
 * A number of 0 is left out like a missing one, because of the truthiness check.
 */
const item = (number?: number, children: Node[] = []) =>
  new Node({ type: 'numbered_list', attributes: { delta: [], ...(number && { number }) }, children });
const labels = (nodes: readonly Node[]) =>
  nodes.filter(({ type }) => type === 'numbered_list').map(numberedListLabel);
const page = (...children: Node[]) => new Node({ type: 'page', children });

describe('the number of a list item', () => {
  // The 9 in the middle of the run is ignored. The paragraph ends the run, and the next one starts
  // at 1 because its first item stores no number.
  test('counts on from the first of its run, whatever the others carry', () => {
    const { children } = page(item(5), item(), item(9), new Node({ type: 'paragraph' }), item(), item(7));
    expect(labels(children)).toEqual(['5.', '6.', '7.', '1.', '2.']);
  });

  test('follows when a sibling comes or goes', () => {
    const root = page(item(), item(), item());
    const last = root.childAt(2)!;
    expect(numberedListLabel(last)).toBe('3.');
    root.insert(new Node({ type: 'paragraph' }), 1);
    expect(numberedListLabel(last)).toBe('2.');
    // Takes away the first item and the paragraph. Two items remain, so the last is still the
    // second of its run.
    root.removeChildren(0, 2);
    expect(numberedListLabel(last)).toBe('2.');
  });

  test('is a letter one level in, then a Roman numeral, then a number again', () => {
    const nested = (depth: number, number: number): Node => {
      let node = item(number);
      const wanted = node;
      // Wraps the item in one list item more per level. Going from 26 to 27 and from 52 to 53 in
      // the cases shows where the letters carry over, and 4000 is past the Roman numerals, so it
      // stays in digits.
      for (let level = 0; level < depth; level++) node = item(1, [node]);
      page(node);
      return wanted;
    };
    const cases: [number, number, string][] = [
      ...([
        [1, 1, 'a.'],
        [1, 26, 'z.'],
        [1, 27, 'aa.'],
        [1, 52, 'az.'],
        [1, 53, 'ba.'],
      ] as [number, number, string][]),
      ...([
        [2, 4, 'IV.'],
        [2, 1994, 'MCMXCIV.'],
        [2, 4000, '4000.'],
        [3, 12, '12.'],
      ] as [number, number, string][]),
    ];
    for (const [depth, number, label] of cases) expect(numberedListLabel(nested(depth, number))).toBe(label);
  });
});
