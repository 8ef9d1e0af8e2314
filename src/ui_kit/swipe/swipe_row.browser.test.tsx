/*
 * Drives two swipe rows in a real browser with a touch pointer and checks which callbacks run. The
 * mocks and the pointer are shared by both tests, so each test must mount its own rows with `show`
 * first, and `afterEach` unmounts them and clears the recorded calls.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { atRest, centreOf, pointerInTest } from '../stack/pointer_in_test.ts';
import { showInTest } from '../stack/show_in_test.tsx';
import { type SwipeAction, SwipeRow } from './swipe_row.tsx';

const deleted = vi.fn();
const opened = vi.fn();
const finger = pointerInTest('touch');

function Row({ name }: { name: string }) {
  const actions: SwipeAction[] = ['Delete', 'More'].map((label) => ({
    icon: '16x/delete',
    iconSize: 30,
    label: `${label} ${name}`,
    color: 'red',
    onTap: () => deleted(label, name),
  }));
  return (
    <SwipeRow actions={actions}>
      <button type="button" style={{ height: 48, width: '100%' }} onClick={() => opened(name)}>
        {name}
      </button>
    </SwipeRow>
  );
}

let hide = () => {};
afterEach(() => {
  hide();
  deleted.mockReset();
  opened.mockReset();
});

async function show() {
  hide = showInTest(
    <>
      <Row name="Ada" />
      <Row name="Ben" />
    </>,
  );
  await expect.element(page.getByText('Ada')).toBeVisible();
}

/**
 * The exact match matters: a loose "Ada" would also find "Delete Ada" once the actions are out.
 */
const row = (name: string) => page.getByRole('button', { name, exact: true }).element();
const actionsOf = (name: string) => page.getByRole('button', { name: `Delete ${name}` });

async function swipe(name: string, along: number, steps = 8) {
  const from = centreOf(row(name));
  await finger.down(from);
  // The 4 pixels of drift still count as a sideways pull, since |x| must only exceed |y|.
  await finger.moveTo({ x: from.x + along, y: from.y + 4 }, steps);
  await finger.up();
}

const tap = (element: Element) => finger.tap(centreOf(element));

test('a swipe brings the actions in, for one row at a time, and a touch elsewhere opens nothing', async () => {
  await show();
  await swipe('Ada', -140);
  await expect.element(actionsOf('Ada')).toBeVisible();
  const { offsetWidth } = row('Ada') as HTMLElement;
  // Two actions give a share of 2 / 5, hence 0.4 of the row's width. It polls because the pane may
  // still be sliding in.
  await expect.poll(() => actionsOf('Ada').element().parentElement!.offsetWidth).toBe(offsetWidth * 0.4);

  await swipe('Ben', -140);
  await expect.element(actionsOf('Ben')).toBeVisible();
  await expect.element(actionsOf('Ada')).not.toBeInTheDocument();

  // This tap is spent on closing Ben's actions, so its click never reaches Ada's button. The same
  // tap below, with nothing out, does.
  await tap(row('Ada'));
  await expect.element(actionsOf('Ben')).not.toBeInTheDocument();
  expect(opened).not.toHaveBeenCalled();
  await tap(row('Ada'));
  await expect.poll(() => opened.mock.calls).toEqual([['Ada']]);
});

test('an action runs once and puts the actions away; a short pull brings none', async () => {
  await show();
  // Twenty pixels in many small steps stay under both the speed limit and half of the actions'
  // width, so the row settles closed.
  await swipe('Ada', -20, 20);
  await expect.element(actionsOf('Ada')).not.toBeInTheDocument();

  await swipe('Ada', -140);
  await expect.element(actionsOf('Ada')).toBeVisible();
  // A centre measured while the pane still moves would be out of date by the time of the tap.
  await atRest(document.body);
  const place = centreOf(actionsOf('Ada').element());
  await finger.tap(place);
  await expect.poll(() => deleted.mock.calls).toEqual([['Delete', 'Ada']]);
  await expect.element(actionsOf('Ada')).not.toBeInTheDocument();
  // A hasty second tap was meant for the action, too.
  await finger.tap(place, 200);
  await tap(row('Ben'));
  await expect.poll(() => opened.mock.calls).toEqual([['Ben']]);
  expect(deleted).toHaveBeenCalledOnce();
});
