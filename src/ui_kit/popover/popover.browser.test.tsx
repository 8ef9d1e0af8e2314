/*
 * Opens popovers in a real browser and works them by keyboard, mouse and touch, to check how they
 * close, where they stand and which presses reach the page. Some tests go through the component
 * and its controllers, others call the opening function directly. Movements have to end before a
 * place is measured or pressed, so many steps first wait for visibility and then for rest.
 */
import { useState } from 'react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { atRest, centreOf, pointerInTest } from '../stack/pointer_in_test.ts';
import { showInTest } from '../stack/show_in_test.tsx';
import { openPopover } from './open_popover.tsx';
import { Popover, type PopoverProps } from './popover.tsx';
import { PopoverController, PopoverMutex } from './popover_controller.ts';

let hide = () => {};
afterEach(() => hide());

/**
 * Has to be exact: otherwise "one" would also find "In one", and "First" also "First is open".
 */
const text = (name: string) => page.getByText(name, { exact: true });

/** A button whose popover holds a button with a popover, and so on. */
function Nested({ names, barriers = [] }: { names: readonly string[]; barriers?: readonly string[] }) {
  const [name, ...rest] = names;
  // The names run out one level at a time, and the empty list ends the recursion.
  if (!name) return <p>Innermost</p>;
  return (
    <Popover
      asBarrier={barriers.includes(name)}
      popupBuilder={() => (
        <div style={{ padding: 20 }}>
          <p>In {name}</p>
          <Nested names={rest} barriers={barriers} />
        </div>
      )}
    >
      <button type="button">{name}</button>
    </Popover>
  );
}

async function openThree(barriers: readonly string[]) {
  hide = showInTest(<Nested names={['one', 'two', 'three']} barriers={barriers} />);
  // The order matters, since each further button exists only inside the popover opened before it.
  for (const name of ['one', 'two', 'three']) {
    await userEvent.click(text(name));
    await expect.element(text(`In ${name}`)).toBeVisible();
  }
}

// Closing goes from the newest down and takes the first barrier it meets with it. With 'two' as
// the only barrier, three and two close and one stays; with none, all close; when all are
// barriers, only three closes.
test.each([
  { barriers: ['one', 'two', 'three'], left: ['one', 'two'] },
  { barriers: ['two'], left: ['one'] },
  { barriers: [], left: [] },
])(
  'with three open, Escape closes the newest back to the newest barrier of $barriers',
  async ({ barriers, left }) => {
    await openThree(barriers);
    await userEvent.keyboard('{Escape}');
    await expect.element(text('In three')).not.toBeInTheDocument();
    const open = () => ['one', 'two', 'three'].filter((name) => text(`In ${name}`).query());
    await expect.poll(open).toEqual(left);
  },
);

test('a touch opens a popover and neither closes it again nor taps what has come up under it', async () => {
  const chosen = vi.fn();
  hide = showInTest(
    <Popover
      direction="center"
      offset={{ x: -60, y: -30 }}
      popupBuilder={() => (
        <button type="button" style={{ width: 200, height: 90 }} onClick={chosen}>
          Choice
        </button>
      )}
    >
      <button type="button" style={{ margin: 100 }}>
        Open
      </button>
    </Popover>,
  );
  await expect.element(text('Open')).toBeVisible();
  // With 'center' the popover's corner starts from the button's middle, and the offset moves it 60
  // to the left and 30 up. The choice of 200 by 90 therefore comes to lie under the very point
  // that is touched.
  const place = centreOf(text('Open').element());
  const finger = pointerInTest('touch');
  await finger.tap(place);
  await expect.element(text('Choice')).toBeVisible();
  await atRest(document.body);
  expect(chosen).not.toHaveBeenCalled();
  // The same point now belongs to the choice. A single call in the end shows that the touch which
  // opened the popover wasn't counted for it.
  await finger.tap(place, 600);
  await expect.poll(() => chosen.mock.calls).toHaveLength(1);
});

test('a popover closes by a tap outside unless it refuses, and a newer one of its group closes it', async () => {
  const mutex = new PopoverMutex();
  const controllers = [new PopoverController(), new PopoverController()];
  const onClose = vi.fn();
  // Read anew by the function in the props at each tap outside, so a later change also holds for a
  // popover that is already open.
  let canClose = false;
  const props = (name: string): PopoverProps => ({
    mutex,
    trigger: 'none',
    children: <span>{name}</span>,
    popupBuilder: () => <p>{name} is open</p>,
    onClose: () => onClose(name),
    canClose: () => canClose,
  });
  hide = showInTest(
    <>
      <Popover {...props('First')} controller={controllers[0]} />
      <Popover {...props('Second')} controller={controllers[1]} />
    </>,
  );
  await expect.element(text('First')).toBeVisible();
  // With the trigger 'none' the controllers are what opens these popovers.
  controllers[0]!.show();
  await expect.element(text('First is open')).toBeVisible();
  controllers[1]!.show();
  await expect.element(text('Second is open')).toBeVisible();
  await expect.element(text('First is open')).not.toBeInTheDocument();
  // The first one closed although its canClose gives false: that is a question for taps outside,
  // not for the group.
  expect(onClose.mock.calls).toEqual([['First']]);

  const tapOutside = () => userEvent.click(document.body, { position: { x: 300, y: 500 } });
  await tapOutside();
  await expect.element(text('Second is open')).toBeVisible();
  canClose = true;
  await tapOutside();
  await expect.element(text('Second is open')).not.toBeInTheDocument();
  expect(onClose.mock.calls).toEqual([['First'], ['Second']]);
});

test.each([
  { direction: 'bottomWithLeftAligned', side: 'right' },
  { direction: 'rightWithTopAligned', side: 'left' },
] as const)('where one reads from the right, $direction ends at the $side of its target', async (place) => {
  document.documentElement.dir = 'rtl';
  // The direction belongs to the whole document, so it is put back even when an expectation below
  // fails; otherwise the following tests would run mirrored.
  onTestFinished(() => {
    document.documentElement.dir = '';
  });
  hide = showInTest(<button type="button">Name</button>);
  await expect.element(text('Name')).toBeVisible();
  const button = text('Name').element();
  // Leaves room to the left of the button, where the popover extends in both cases. Too near the
  // edge it would be pushed back, and the sides would no longer meet.
  Object.assign((button as HTMLElement).style, { position: 'absolute', left: '200px', width: '80px' });
  openPopover({ target: button, direction: place.direction, label: 'Menu', draw: () => 'A choice' });
  const menu = page.getByRole('dialog', { name: 'Menu' });
  await expect.element(menu).toBeVisible();
  await atRest(document.body);
  // Mirrored, 'bottomWithLeftAligned' lines up the right edges, and 'rightWithTopAligned' puts the
  // popover's right edge at the button's left one.
  const { right } = menu.element().getBoundingClientRect();
  expect(right).toBeCloseTo(button.getBoundingClientRect()[place.side], 0);
});

test('one that leaves the page in reach closes by a press there, and both halves of a double click count', async () => {
  const pressed = vi.fn();
  hide = showInTest(
    <button type="button" onClick={pressed}>
      Beneath
    </button>,
  );
  await expect.element(text('Beneath')).toBeVisible();
  const button = text('Beneath').element();
  // The callback may name the popover it belongs to, because it runs at a press, long after the
  // constant has its value.
  const popover = openPopover({
    target: button,
    offset: { x: 0, y: 40 },
    draw: () => <p>In reach</p>,
    onPressBeneath: () => void popover.close(),
  });
  await expect.element(text('In reach')).toBeVisible();
  await atRest(document.body);
  const mouse = pointerInTest('mouse');
  // A press on the popover itself isn't one beneath it: it neither closes the popover nor reaches
  // the button.
  await mouse.tap(centreOf(text('In reach').element()));
  expect(pressed).not.toHaveBeenCalled();
  await expect.element(text('In reach')).toBeVisible();
  // The first press closes the popover and still counts for the button. The second follows while
  // the popover may be on its way out, and has to get through as well, which makes two calls.
  await mouse.tap(centreOf(button), 1000);
  await mouse.tap(centreOf(button), 100);
  await expect.element(text('In reach')).not.toBeInTheDocument();
  expect(pressed).toHaveBeenCalledTimes(2);
});

/** Fits below its target only as long as something is looked for. */
function Search() {
  // Inside this component the name hides the helper that finds elements by their text.
  const [text, setText] = useState('');
  return (
    <>
      <input aria-label="Search" value={text} onChange={(event) => setText(event.target.value)} />
      <div style={{ height: text ? 40 : 300 }} />
    </>
  );
}

test('the field that one writes in stays where it is when the list below it gets shorter', async () => {
  // So near the lower edge there is too little room below for the list of 300, and the popover
  // opens above the cell.
  hide = showInTest(<p style={{ position: 'absolute', bottom: 150 }}>Cell</p>);
  await expect.element(text('Cell')).toBeVisible();
  const target = text('Cell').element();
  openPopover({ target, label: 'Choices', draw: () => <Search /> });
  const popover = page.getByRole('dialog', { name: 'Choices' });
  await expect.element(popover).toBeVisible();
  await atRest(document.body);
  const place = () => popover.element().getBoundingClientRect();
  const { top, bottom } = place();
  // Makes sure that it did open above. Below the cell its upper edge would stay put anyway, and
  // the rest would prove nothing.
  expect(bottom).toBeLessThanOrEqual(target.getBoundingClientRect().top);
  await userEvent.type(page.getByLabelText('Search'), 'te');
  // Gives the shorter list a frame in which the popover could be placed anew, before its movements
  // are waited for.
  await new Promise(requestAnimationFrame);
  await atRest(document.body);
  // The list has lost 300 - 40 = 260 pixels and would now fit below the cell, yet neither edge may
  // move, or the field would jump away while one types.
  expect(place()).toMatchObject({ top, bottom });
});
