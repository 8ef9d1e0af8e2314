/*
 * Turns a calendar in a narrow window through twelve months and checks that the button for the
 * next month stays where it is.
 */
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { CalendarMonth } from './calendar_month.tsx';

beforeEach(() => page.viewport(330, 740));

test('the arrows stay in their place while somebody turns the months, however long their names are', async () => {
  const calendar = await (await DatabaseInMemory.start()).addView(ViewLayoutPB.Calendar);
  const hide = showInTest(<CalendarMonth database={calendar} isEmbedded={false} />);
  const next = page.getByRole('button', { name: 'Next month' });
  await expect.element(next).toBeVisible();
  // Equal positions fall together in a set, so twelve measurements leave one entry if the button
  // has not moved.
  const places = new Set<string>();
  for (let month = 0; month < 12; month++) {
    const name = page.getByRole('heading').element().textContent;
    const { x, y } = next.element().getBoundingClientRect();
    places.add(`${x} ${y}`);
    await next.click();
    // Waits until the old month's name is gone; otherwise the next round could measure the same
    // month again.
    await expect.element(page.getByRole('heading', { name: name! })).not.toBeInTheDocument();
  }
  expect([...places]).toHaveLength(1);
  hide();
});
