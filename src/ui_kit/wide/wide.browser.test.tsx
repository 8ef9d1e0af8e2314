/*
 * Checks in a real browser how pages and popovers take a change of the window's width, and where
 * the focus goes. A test mounts something with `showInTest`, leaves the way to unmount it in
 * `hide`, then resizes the viewport or sends keys. The layout may follow a resize late, so boxes
 * are polled rather than read once.
 */
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { openPopover } from '../popover/open_popover.tsx';
import { push } from '../stack/navigation.ts';
import type { RouteTable } from '../stack/route_table.ts';
import { showInTest } from '../stack/show_in_test.tsx';
import { useIsWide } from './is_wide.ts';

/**
 * Does nothing until a test has mounted something, so `afterEach` can call it even when a test
 * fails before that.
 */
let hide = () => {};
afterEach(async () => {
  hide();
  // The viewport outlives a test: without this the next one would start at the width that the last
  // one left.
  await page.viewport(375, 812);
});

const Page = ({ name }: { name: string }) => (
  <main aria-label={name} style={{ position: 'absolute', inset: 0 }}>
    <input aria-label="Notes" />
    <p>{useIsWide() ? 'There is room' : 'A phone'}</p>
  </main>
);

const table: RouteTable = {
  routes: {
    '/': { page: () => <Page name="List" /> },
    '/docs': { page: () => <Page name="Table" />, isWide: true },
  },
  missing: () => null,
};

const pageOf = (name: string) => page.getByRole('main', { name });
/**
 * Measures anew at each call, so that a poll sees the present layout.
 */
const boxOf = (name: string) => pageOf(name).element().getBoundingClientRect();

test('a page becomes as wide as its route says, and keeps what is typed in it', async () => {
  history.replaceState(null, '', '/');
  hide = showInTest(table);
  await expect.element(pageOf('List')).toBeVisible();
  await page.viewport(1280, 800);
  // A route without `isWide` is a column of 480 in the middle: (1280 − 480) / 2 = 400.
  await expect.poll(() => boxOf('List')).toMatchObject({ x: 400, width: 480 });

  push('/docs' as never);
  await expect.element(page.getByRole('textbox')).toBeVisible();
  await expect.poll(() => boxOf('Table')).toMatchObject({ x: 0, width: 1280 });
  await userEvent.type(page.getByRole('textbox'), 'half a wo');
  await page.viewport(600, 800);
  await expect.element(pageOf('Table').getByText('A phone')).toBeVisible();
  await expect.poll(() => boxOf('Table')).toMatchObject({ x: 0, width: 600 });
  // Typed without another click: the letters arrive only if the same input is still there and has
  // kept the focus through the resize.
  await userEvent.keyboard('rd');
  await page.viewport(1280, 800);
  await expect.element(pageOf('Table').getByText('There is room')).toBeVisible();
  await expect.element(page.getByRole('textbox')).toHaveValue('half a word');
});

test('a function opens a popover beside an element, which gets the focus back', async () => {
  hide = showInTest(<button type="button">Cell</button>);
  const cell = page.getByText('Cell');
  await expect.element(cell).toBeVisible();
  (cell.element() as HTMLElement).focus();
  const popover = openPopover({
    target: cell.element(),
    draw: () => <input aria-label="Editor" />,
    label: 'Choices',
  });
  await expect.element(page.getByRole('dialog', { name: 'Choices' })).toHaveFocus();
  await userEvent.keyboard('{Tab}');
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await popover.result;
  await expect.element(cell).toHaveFocus();
});

test('a popover stays in sight when the window becomes narrow and its target goes', async () => {
  await page.viewport(1280, 800);
  hide = showInTest({
    routes: { '/': { page: () => <p style={{ marginInlineStart: 1000 }}>Card</p>, isWide: true } },
    missing: () => null,
  });
  const card = page.getByText('Card');
  await expect.element(card).toBeVisible();
  const target = card.element();
  openPopover({
    // Answers null once the card is out of the document, so the popover must then do without
    // anything to stand beside.
    target: () => (target.isConnected ? target : null),
    draw: () => <input aria-label="Event" />,
    label: 'Event',
  });
  const editor = page.getByRole('dialog', { name: 'Event' });
  await expect.element(editor).toBeVisible();
  target.remove();
  await page.viewport(500, 800);
  // The card's margin alone is 1000 wide, so a popover that kept its place there would end beyond
  // 500.
  await expect.poll(() => editor.element().getBoundingClientRect().right).toBeLessThanOrEqual(500);
});
