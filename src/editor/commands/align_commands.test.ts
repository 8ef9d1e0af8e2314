/*
 * Checks which alignment two selected blocks have in common, and that the key for centring changes
 * both without moving the selection. Both tests share one selection, from the first block's start
 * into the second.
 */
import { expect, test } from 'vitest';
import { checkEdit, editorWith } from '../services/testing/check_edit.ts';
import { blockWith } from '../services/testing/stored_blocks.ts';
import { alignmentOf } from './align_commands.ts';
import { press } from './testing/press_key.ts';

const line = (align?: string) => blockWith('paragraph', 'a', align ? { align } : {});
const all = { start: { path: [0], offset: 0 }, end: { path: [1], offset: 1 } };

// A block without an alignment matters only behind an aligned one: there it breaks the match, in
// front it is skipped.
test.each([
  [['center', 'center'], 'center'],
  [['left', 'center'], 'left'],
  [['center', 'left'], 'left'],
  [['right', undefined], 'left'],
  [[undefined, 'right'], 'right'],
  [[undefined, undefined], 'left'],
])('blocks that stand %j count as "%s"', (aligns, common) => {
  expect(alignmentOf(editorWith(aligns.map(line), all))).toBe(common);
});

test('a key aligns all selected blocks, and they stay selected', () => {
  checkEdit({
    before: [line('right'), line()],
    selection: all,
    edit: press('Control+Shift+e'),
    after: [line('center'), line('center')],
    selectionAfter: all,
  });
});
