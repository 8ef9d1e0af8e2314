/*
 * Draws a board in a real browser and works it by mouse, keyboard and scrolling, since most of
 * what is tested here depends on layout, focus or scroll position. Before each test a new database
 * in memory gets a board view, which is shown in a box of fixed height; afterwards it is taken
 * away again. Tests change data through the core or the page, then wait with `expect.element` or
 * `expect.poll` until the page has followed. The groups at the start are Ungrouped, To do, In
 * progress and Done, and many steps count on that order.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { send } from '~/bridge/dispatch.ts';
import { currentMessage } from '~/ui_kit/message_bar/messages.ts';
import { pointerInTest } from '~/ui_kit/stack/pointer_in_test.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { MobileBoardContent } from './mobile_board_content.tsx';
import { showGroup } from './show_group.ts';

let database: DatabaseInMemory;
let board: DatabaseController;
/**
 * Does nothing until a board is shown, so that `afterEach` can call it even if the setup fails
 * before that.
 */
let hide = () => {};
beforeEach(async () => {
  database = await DatabaseInMemory.start();
  board = await database.addView(ViewLayoutPB.Board);
  // The address outlives a test, and one of them goes to a card's page; each has to start at the
  // board's route.
  history.replaceState(null, '', '/');
  // The fixed height is what makes a column with many cards scroll within itself.
  const page = () => (
    <div style={{ blockSize: 500 }}>
      <MobileBoardContent database={board} />
    </div>
  );
  const row = { page: () => <h1>Its page</h1> };
  hide = showInTest({ routes: { '/': { page }, '/MobileRowDetailPage': row }, missing: page });
});
afterEach(() => hide());

test('a long word in a card’s name cuts off none of the others', async () => {
  const { rowId } = board.state.rows[0]!;
  const fieldId = board.state.fields.find(({ field }) => field.isPrimary)!.field.id;
  // The address has a run of 104 letters without a place to break, with ordinary words on both
  // sides of it.
  const name = `Read https://example.com/${'withoutablank'.repeat(8)} before we meet`;
  await send('UpdateCell', { viewId: board.viewId, rowId, fieldId, cellChangeset: name });
  const card = page.getByRole('button', { name });
  await expect.element(card).toBeVisible();
  // A range has a box for each line of text. The button's own box wouldn't tell, as text can run
  // out of it without making it wider.
  const text = document.createRange();
  text.selectNodeContents(card.element());
  const { right } = card.element().getBoundingClientRect();
  expect(Math.max(...[...text.getClientRects()].map((line) => line.right))).toBeLessThanOrEqual(right);
});

test('a card with a whole book in its name leaves room for the next one', async () => {
  const { rowId } = board.state.rows[0]!;
  const fieldId = board.state.fields.find(({ field }) => field.isPrimary)!.field.id;
  // 17 characters a thousand times over, so 17,000 in all.
  const cellChangeset = 'Call me Ishmael. '.repeat(1000);
  await send('UpdateCell', { viewId: board.viewId, rowId, fieldId, cellChangeset });
  const card = page.getByRole('button', { name: /^Call me Ishmael/ });
  await expect.element(card).toBeVisible();
  expect(card.element().getBoundingClientRect().height).toBeLessThan(200);
});

test('a second Enter asks for no second group of the same name', async () => {
  await page.getByRole('button', { name: 'New group' }).click();
  await expect.element(page.getByRole('textbox', { name: 'New group' })).toHaveFocus();
  // Both presses go out in one call, with no wait in between for the first to be answered.
  await userEvent.keyboard('Blocked{Enter}{Enter}');
  // On a busy machine the second one may come so late that it presses the button again.
  await expect.element(page.getByRole('region', { name: 'Blocked' })).toBeVisible();
  expect(database.core.requestsOf('CreateGroup')).toHaveLength(1);
  // A refused second request could also show itself as a message to the person.
  expect(currentMessage()).toBeUndefined();
});

test('a new group comes into sight', async () => {
  // With the four groups from the start that makes seven columns, so that a further one lies well
  // away from the board's start.
  for (const name of ['1', '2', '3']) await send('CreateGroup', { viewId: board.viewId, name });
  const button = page.getByRole('button', { name: 'New group' });
  await expect.element(button).toBeVisible();
  // As under a finger: there the board rests with the button at its end, and went along with it.
  const scroller = button.element().parentElement!;
  scroller.style.scrollSnapType = 'x mandatory';
  // The browser limits this to the furthest position there is, which is the end of the board.
  scroller.scrollLeft = scroller.scrollWidth;
  await button.click();
  await userEvent.keyboard('Blocked{Enter}');
  const added = page.getByRole('region', { name: 'Blocked' });
  await expect.element(added).toBeVisible();
  // Scrolling takes a while, so the left edge is polled. Once it is in the window, the right edge
  // must be, too: the whole column is in sight, not just a part.
  await expect.poll(() => added.element().getBoundingClientRect().left).toBeGreaterThanOrEqual(0);
  expect(added.element().getBoundingClientRect().right).toBeLessThanOrEqual(window.innerWidth);
});

test('a long name stays in its group, also in a text and in a low window', async () => {
  const { groupId, fieldId } = board.state.groups[1]!;
  const name = 'Waiting for an answer from the landlord and from the bank';
  await send('UpdateGroup', { viewId: board.viewId, groupId, fieldId, name });
  const column = page.getByRole('region', { name });
  await expect.element(column).toBeVisible();
  const place = column.element().closest('li')!;
  // Each mark is set on the element around the page and removed again, so the two are tried one at
  // a time.
  for (const kind of ['embedded', 'low']) {
    const around = place.closest<HTMLElement>('[data-below-bar]')!.parentElement!;
    around.dataset[kind] = '';
    const { right } = column.element().getBoundingClientRect();
    // Strictly less: the column must end before its place in the list does, not just reach its
    // edge.
    expect(right).toBeLessThan(place.getBoundingClientRect().right);
    delete around.dataset[kind];
  }
});

test('a mouse moves a group by its head alone', async () => {
  const column = page.getByRole('region', { name: 'Ungrouped' });
  await expect.element(column).toBeVisible();
  const names = () => {
    const regions = page.getByRole('region').elements();
    return regions.map(({ ariaLabel }) => ariaLabel);
  };
  const { left, top, bottom } = column.element().getBoundingClientRect();
  // The head is gripped 8 pixels below the column's top, the ground 60 pixels above its bottom.
  const [head, ground] = [top + 8, bottom - 60];
  const mouse = pointerInTest('mouse');
  // The ground comes first: its drag must leave the order as it was, so the drag by the head
  // starts from the same order and the same position.
  for (const y of [ground, head]) {
    await mouse.down({ x: left + 60, y });
    await mouse.moveTo({ x: left + 260, y });
    await mouse.up();
    if (y === ground) expect(names().slice(0, 2)).toEqual(['Ungrouped', 'To do']);
  }
  await expect.poll(() => names().slice(0, 2)).toEqual(['To do', 'Ungrouped']);
});

test('a name that another group has stays to be mended, and Escape gives back the former one', async () => {
  await page.getByRole('button', { name: 'To do' }).click();
  const field = page.getByRole('textbox');
  await userEvent.fill(field, 'Done');
  await userEvent.keyboard('{Enter}');
  await expect.element(field).toHaveAttribute('aria-invalid', 'true');
  // The refused name is still in the field here; Escape drops it, and the heading returns with the
  // old one.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('heading', { name: 'To do' })).toBeVisible();
});

test('Escape calls off a word that is being composed, and the group keeps its name', async () => {
  await page.getByRole('button', { name: 'To do' }).click();
  const field = page.getByRole('textbox');
  await userEvent.fill(field, 'に');
  // Made by hand to carry `isComposing`, which marks a key that belongs to the composing and not
  // to the field.
  field
    .element()
    .dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', isComposing: true, bubbles: true }));
  // This one is an ordinary Escape and ends the editing itself.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('heading', { name: 'To do' })).toBeVisible();
});

test('a swipe ends at a column that wasn’t drawn when it began', async () => {
  // Six more groups make ten columns, enough for some to lie far outside the window.
  for (const name of ['1', '2', '3', '4', '5', '6'])
    await send('CreateGroup', { viewId: board.viewId, name });
  const column = page.getByRole('region', { name: 'To do' });
  await expect.element(column).toBeVisible();
  const place = column.element().closest('li')!;
  const scroller = place.closest('ul')!.parentElement!;
  const width = place.getBoundingClientRect().width;
  // Waits until the board has room for all ten; before that the scroll position below could be cut
  // short.
  await expect.poll(() => scroller.scrollWidth).toBeGreaterThan(9 * width);
  // As under a finger.
  scroller.style.scrollSnapType = 'x mandatory';
  // A fifth of a column past the fifth edge, so the nearest place to come to rest is at 5 widths.
  scroller.scrollLeft = 5.2 * width;
  await expect.element(page.getByRole('region', { name: '4' })).toBeVisible();
  // In hundredths of a column's width: 5 widths give 500, and rounding forgives fractions of a
  // pixel.
  await expect.poll(() => Math.round((100 * scroller.scrollLeft) / width)).toBe(500);
});

test('a column shows the card that was added to its end, then the one at its start', async () => {
  // Together with the three empty rows of the grid, 15 cards without a group.
  for (let count = 0; count < 12; count++) await send('CreateRow', { viewId: board.viewId });
  const column = page.getByRole('region', { name: 'Ungrouped' });
  const add = column.getByRole('button', { name: 'New card' });
  await expect.element(column).toBeVisible();
  const scroller = column.element().querySelector('ul')!.parentElement!;
  const hiddenBelow = () => scroller.scrollHeight - scroller.clientHeight - scroller.scrollTop;
  // Without enough cards out of sight, both checks below would pass without any scrolling.
  await expect.poll(hiddenBelow).toBeGreaterThan(100);
  // Each button goes with the distance that must shrink to nearly nothing: the last one with what
  // is hidden below, the first one with what is hidden above. The order matters, as the column
  // stands at its end when the card at the start is added.
  for (const [button, hidden] of [
    [add.last(), hiddenBelow],
    [add.first(), () => scroller.scrollTop],
  ] as const) {
    await button.click();
    await expect.element(page.getByText('Its page')).toBeVisible();
    // The browser's history follows a moment later: going back earlier would leave the test's page.
    await expect.poll(() => location.pathname).toBe('/MobileRowDetailPage');
    history.back();
    await expect.poll(hidden).toBeLessThan(2);
    await expect.element(page.getByText('Its page')).not.toBeInTheDocument();
  }
});

test('hidden groups are put in order', async () => {
  // Hides To do and In progress, one after the other.
  for (const group of board.state.groups.slice(1, 3)) await showGroup(board, group, false);
  const hidden = page.getByRole('region', { name: 'Hidden groups' }).getByRole('listitem');
  const names = () => hidden.elements().map(({ ariaLabel }) => ariaLabel);
  await expect.poll(names).toEqual(['To do', 'In progress']);
  (hidden.first().element() as HTMLElement).focus();
  // Space picks the focused group up, the arrow takes it one place down, and the second space puts
  // it there.
  for (const key of [' ', '{ArrowDown}', ' ']) {
    await userEvent.keyboard(key);
    // The kit takes the next key once the one before has been drawn.
    await new Promise((resolve) => setTimeout(resolve, 60));
  }
  await expect.poll(names).toEqual(['In progress', 'To do']);
  await hidden.first().getByRole('button', { name: 'Move' }).click();
  const place = page.getByRole('dialog', { name: 'Move' }).getByRole('status');
  await expect.element(place).toHaveTextContent('In progress is now at place 1 of 2.');
  // Moves In progress back behind To do, from place 1 to place 2.
  await page.getByRole('button', { name: 'Later' }).click();
  await expect.element(place).toHaveTextContent('In progress is now at place 2 of 2.');
  // One request from the keyboard and one from the dialog; picking up and putting down must not
  // send any of their own.
  await expect.poll(() => database.core.requestsOf('MoveGroup')).toHaveLength(2);
  expect(currentMessage()).toBeUndefined();
});
