/*
 * Walks through the chapters on the devices that walksThrough pairs them with, side by side, and
 * expects no obstacles; whatever was found appears in the failed comparison.
 */
import { expect, inject, test } from 'vitest';
import { chapters } from './screens/chapters.ts';
import { obstaclesOnWalk, walksThrough } from './screens/obstacles_on_walk.ts';

test.concurrent.each(walksThrough(chapters))(
  'everybody gets through all screens of $chapter on $device, by day and by night',
  async ({ chapter, isWide }) => {
    const found = await obstaclesOnWalk(isWide, async (visit) => {
      await visit.page.goto(inject('address'));
      await chapters[chapter]!(visit);
    });
    expect(found).toEqual({});
  },
);
