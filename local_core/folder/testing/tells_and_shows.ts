import { describe, expect, test } from 'vitest';
import type { CoreEvent, RequestOf } from '~/bridge/protocol/events.ts';
import { TestTree } from './test_tree.ts';

/** Gives the id of a page by its name. */
export type Ids = (name: string) => string;

interface Case<Event extends CoreEvent> {
  /** The pages, as `TestTree.of` reads them. */
  pages: string;
  /** Pages that are in the trash already, in the order of their deletion. */
  deleted?: string;
  request: (id: Ids) => RequestOf<Event>;
  /** What is posted, in order. */
  tells: string[];
  /** All pages afterwards. */
  shows: string;
}

/** Checks what an event posts and stores, case by case. */
export function tellsAndShows<Event extends CoreEvent>(
  event: Event,
  cases: Record<string, Case<Event>>,
): void {
  describe(event, () => {
    test.each(Object.entries(cases))('%s', async (_, { pages, deleted, request, tells, shows }) => {
      const tree = await TestTree.of(pages, deleted);
      expect(
        await tree.told(
          event,
          request((name) => tree.id(name)),
        ),
      ).toEqual(tells);
      expect(await tree.shown()).toBe(shows);
    });
  });
}
