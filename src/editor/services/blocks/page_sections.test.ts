/*
 * Checks how a list of blocks is divided again after an edit: no block is lost or moved, and
 * untouched sections stay the very same objects. All cases start from one shared division, which
 * works because dividing leaves its input unchanged.
 */
import { describe, expect, test } from 'vitest';
import { Node } from '~/editor/core/node.ts';
import { divideIntoSections, type Section } from './page_sections.ts';

const sectionSize = 50;

const blocks = (count: number) => Array.from({ length: count }, () => new Node({ type: 'paragraph' }));
const flat = (sections: readonly Section<Node>[]) => sections.flatMap(({ items }) => items);

describe('a page in sections', () => {
  // These 1000 blocks make 19 sections, not 20: the last 100 stay together, as only more than
  // twice the size is cut. One more at the end makes 101, cut into 50 and 51, hence two redrawn.
  const long = blocks(20 * sectionSize);
  const sections = divideIntoSections(long, sectionSize);
  const at = 7 * sectionSize + 3;

  test.each([
    { edit: 'a block more', children: long.toSpliced(at, 0, ...blocks(1)), redrawn: 1 },
    { edit: 'a block more at the very end', children: [...long, ...blocks(1)], redrawn: 2 },
    { edit: 'a block more at the very start', children: [...blocks(1), ...long], redrawn: 1 },
    { edit: 'a block less', children: long.toSpliced(at, 1), redrawn: 1 },
    { edit: 'the first of a section gone', children: long.toSpliced(7 * sectionSize, 1), redrawn: 2 },
    { edit: 'two in place of one', children: long.toSpliced(at, 1, ...blocks(2)), redrawn: 1 },
    { edit: 'a whole section gone', children: long.toSpliced(at, sectionSize), redrawn: 1 },
    { edit: 'nothing', children: [...long], redrawn: 0 },
  ])('$edit: all others stay as they are', ({ children, redrawn }) => {
    const after = divideIntoSections(children, sectionSize, sections);
    expect(flat(after)).toEqual(children);
    // Compared by identity, and only as an upper limit: with the first of a section gone, its
    // other 49 join the 50 before them in a single new section.
    expect(after.filter((section) => !sections.includes(section)).length).toBeLessThanOrEqual(redrawn);
  });

  test('writing line after line never makes a section too large or many tiny ones', () => {
    let children: Node[] = [];
    let written = divideIntoSections(children, sectionSize);
    for (let line = 0; line < 1000; line++) {
      children = [...children, ...blocks(1)];
      written = divideIntoSections(children, sectionSize, written);
    }
    expect(flat(written)).toEqual(children);
    expect(written.every(({ items }) => items.length <= 2 * sectionSize)).toBe(true);
    // The last section grows to 100 and splits at 101, so 1000 lines end as 19 sections, within
    // the limit of 21.
    expect(written.length).toBeLessThanOrEqual(1000 / sectionSize + 1);
  });

  test('an emptied page has none', () => {
    expect(divideIntoSections([], sectionSize, sections)).toEqual([]);
  });
});
