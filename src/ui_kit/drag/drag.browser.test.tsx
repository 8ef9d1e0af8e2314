/*
 * Tries dragging in a real browser by finger, mouse and keyboard: in one list, between the lists
 * of a board, in very long lists, onto rows and on a grid. A test draws a small component with
 * `showInTest`, waits until it can be seen, plays the input and then reads the order, the recorded
 * calls or what the live region says. `setTimeout` is faked for all tests, so holds and delays run
 * out only through `pass`, while animation frames stay real. `hide` and `tapped` are shared, and
 * the hooks around each test put them in order.
 */
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { moveTo } from '~/base/move_to.ts';
import { atRest, centreOf, pointerInTest } from '../stack/pointer_in_test.ts';
import { showInTest } from '../stack/show_in_test.tsx';
import { gridRules, useDragInGrid, useGridPlace } from './drag_in_grid.ts';
import { DraggableDropTarget } from './draggable_drop_target.tsx';
import { DropArea } from './drop_area.tsx';
import { DropTarget } from './drop_target.tsx';
import type { Moved } from './hand.ts';
import { ReorderArea } from './reorder_area.tsx';
import { ReorderList } from './reorder_list.tsx';

/** Time goes by only here: a busy machine makes no long press of a short one. */
const pass = (time: number) => vi.advanceTimersByTimeAsync(time);

/**
 * Plays one whole drag from the middle of `from` to a point of the window. `hold` counts only for
 * touch; a small one, such as 50, makes a touch too short to lift anything.
 */
async function drag(kind: 'touch' | 'mouse', from: Element, to: { x: number; y: number }, hold = 600) {
  const pointer = pointerInTest(kind);
  await pointer.down(centreOf(from));
  // The touch sensor lifts after a delay, the mouse sensor after 6 pixels of movement, so only a
  // finger has to wait before it moves.
  if (kind === 'touch') await pass(hold);
  await pointer.moveTo(to);
  await pointer.up();
  // Timers that the release has started are fake as well and would stay pending without this.
  await pass(600);
  // What was lifted still glides to its place.
  await atRest(document.body);
}

const rowStyle = { height: 48, display: 'block', width: '100%' };
/**
 * Called on a click on a row or on the grid's thing, so it shows whether a gesture also counted as
 * a tap.
 */
const tapped = vi.fn();
const row = (name: string) => (
  <button type="button" style={rowStyle} onClick={() => tapped(name)}>
    {name}
  </button>
);

/**
 * Keeps the order itself: the two indices of a move go through `moveTo`, and the tests read the
 * result from the page.
 */
function Names() {
  const [names, setNames] = useState(['Ada', 'Ben', 'Cleo', 'Dora']);
  return (
    <ReorderList
      items={names}
      idOf={(name) => name}
      nameOf={(name) => name}
      onMoved={(from, to) => setNames(moveTo(names, from, to))}
    >
      {row}
    </ReorderList>
  );
}

/**
 * Three lists in one area. Each key of the record is the list's id, its spoken name and the label
 * of its section, by which the tests find it.
 */
function Board() {
  const [lists, setLists] = useState<Record<string, string[]>>({
    Left: ['Ada', 'Ben'],
    Right: ['Cleo'],
    None: [],
  });
  // The name is taken out before it is put in, so within one list `to.index` counts without it.
  // From 0 to 1 in Ada, Ben: Ben remains, and Ada goes in behind it.
  const onMoved = ({ from, to }: Moved) => {
    // The arrays are changed in place below, which must not touch the ones React holds as state.
    const next = structuredClone(lists);
    const [name] = next[from.list]!.splice(from.index, 1);
    next[to.list]!.splice(to.index, 0, name!);
    setLists(next);
  };
  return (
    <ReorderArea onMoved={onMoved}>
      <div style={{ display: 'flex' }}>
        {Object.entries(lists).map(([id, names]) => (
          <section key={id} aria-label={id}>
            <ReorderList
              listId={id}
              listName={id}
              items={names}
              idOf={(name) => name}
              nameOf={(name) => name}
              style={{ width: 110, height: 300 }}
            >
              {row}
            </ReorderList>
          </section>
        ))}
      </div>
    </ReorderArea>
  );
}

/**
 * Names in the order of the document, not by their position on the screen.
 */
const order = () => [...document.querySelectorAll('li')].map((item) => item.textContent).join(' ');
/**
 * Without `exact`, Card1 would also find Card10 and more, and `element` needs a single match.
 */
const item = (name: string) => page.getByRole('listitem', { name, exact: true }).element();
/**
 * Does nothing at first, so that the clean-up can call it even if a test fails before it has drawn
 * something.
 */
let hide = () => {};
beforeEach(() => {
  tapped.mockReset();
  // Faked before anything is drawn, so that the timers of the components and sensors are caught
  // too. Animation frames are left out: gliding and scrolling go on by themselves.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => {
  hide();
  // One test turns the reading direction round on the whole page, which would otherwise last into
  // the next test.
  document.documentElement.dir = '';
  vi.useRealTimers();
});

test.each(['touch', 'mouse'] as const)('a row is put elsewhere by %s', async (pointer) => {
  hide = showInTest(<Names />);
  await expect.element(page.getByText('Ada')).toBeVisible();
  // Ada goes from index 0 to Cleo's index 2, and Ben and Cleo move up by one.
  await drag(pointer, item('Ada'), centreOf(item('Cleo')));
  await expect.poll(order).toBe('Ben Cleo Ada Dora');
  // The release at the end of a drag must not count as a click on the button in the row.
  expect(tapped).not.toHaveBeenCalled();
});

test('a short touch scrolls or taps, and moves nothing', async () => {
  hide = showInTest(<Names />);
  await expect.element(page.getByText('Ada')).toBeVisible();
  // After 50 ms the touch is still waiting to lift, and going two rows down leaves the 8 pixels it
  // may stray meanwhile.
  await drag('touch', item('Ada'), centreOf(item('Cleo')), 50);
  expect(order()).toBe('Ada Ben Cleo Dora');
});

test('keys pressed on a button inside a row press the button', async () => {
  hide = showInTest(<Names />);
  await expect.element(page.getByText('Ada')).toBeVisible();
  // The focus is on the button, not on the list item around it. On the item the space bar would
  // lift the row; here it has to click, as Enter does.
  (page.getByRole('button', { name: 'Ada' }).element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  await userEvent.keyboard(' ');
  expect(tapped.mock.calls).toEqual([['Ada'], ['Ada']]);
});

test('a row is put elsewhere by the keyboard, and a screen reader hears where', async () => {
  hide = showInTest(<Names />);
  await expect.element(page.getByText('Ada')).toBeVisible();
  (item('Ada') as HTMLElement).focus();
  // The library's own live region. Its id ends in a counter, hence the search by how it begins.
  const heard = () => document.querySelector('[id^="DndLiveRegion"]')?.textContent;
  const press = async (key: string) => {
    await userEvent.keyboard(key);
    // The keyboard sensor hears the arrow keys only a moment after the space bar, by a timer that
    // is fake here.
    await pass(60);
  };
  await press(' ');
  await expect.poll(heard).toBe('Picked up Ada, place 1 of 4.');
  await press('{ArrowDown}');
  await press('{ArrowDown}');
  // Spoken places count from 1: two steps down from place 1 lead to place 3, which is index 2.
  await expect.poll(heard).toBe('Ada is now at place 3 of 4.');
  await press(' ');
  await expect.poll(heard).toBe('Put down Ada at place 3 of 4.');
  await expect.poll(order).toBe('Ben Cleo Ada Dora');
});

test('a card goes from one list into another, an empty one too', async () => {
  hide = showInTest(<Board />);
  await expect.element(page.getByText('Ada')).toBeVisible();
  // Names stand together without a space, so Cleo followed by Ada reads `CleoAda`.
  const list = (name: string) => page.getByRole('region', { name }).element().textContent;
  const { x, y } = centreOf(item('Cleo'));
  // A row is 48 pixels high, so 40 below Cleo's middle is past its lower edge, in the free room of
  // the list. Ada therefore lands behind Cleo.
  await drag('touch', item('Ada'), { x, y: y + 40 });
  await expect.poll(() => list('Right')).toBe('CleoAda');
  // An empty list has no row to aim at; its fixed height of 300 gives the card somewhere to land.
  await drag('mouse', item('Ben'), centreOf(page.getByRole('region', { name: 'None' }).element()));
  await expect.poll(() => list('None')).toBe('Ben');
});

test('a card goes into another list by keys: a screen reader hears which, and the focus goes along', async () => {
  hide = showInTest(<Board />);
  await expect.element(page.getByText('Ada')).toBeVisible();
  (item('Ada') as HTMLElement).focus();
  const heard = () => document.querySelector('[id^="DndLiveRegion"]')?.textContent;
  for (const key of [' ', '{ArrowRight}']) {
    await userEvent.keyboard(key);
    await pass(60);
  }
  // The total already counts the carried card: Cleo and Ada make 2.
  await expect.poll(heard).toBe('Inside Right. Ada is now at place 1 of 2.');
  await userEvent.keyboard(' ');
  await pass(60);
  await expect.poll(heard).toBe('Inside Right. Put down Ada at place 1 of 2.');
  // In the other list Ada is drawn as a new element, so the focus has to be given to it again; the
  // old one is gone.
  await expect.poll(() => document.activeElement).toBe(item('Ada'));
  (item('Ben') as HTMLElement).focus();
  await userEvent.keyboard(' ');
  await pass(60);
  // Ada has left, so Ben is alone in its list. The numbers come from the lists as they now are.
  await expect.poll(heard).toBe('Picked up Ben, place 1 of 1.');
});

/** Of 40 to 130, as a card is that holds more or less. */
const heightOf = (name: string) => 40 + (Number(name.slice(4)) % 10) * 10;
/**
 * The heights run from 40 to 130 and average 85, so the cards together are some 850,000 pixels
 * high, and a card's height can't be told from its neighbour's.
 */
const cards = Array.from({ length: 10_000 }, (_, index) => `Card${index}`);
const itself = (name: string) => name;
const card = (name: string) => <div style={{ height: heightOf(name) }}>{name}</div>;

test('of a long list only what is in sight is drawn, and it never jumps', async () => {
  // `overflowAnchor` turns off the browser's own way of holding the content still, so that
  // steadiness has to come from the list.
  hide = showInTest(
    <div style={{ height: 500, overflowY: 'auto', overflowAnchor: 'none' }}>
      <ReorderList items={cards} idOf={itself} nameOf={itself} onMoved={() => {}}>
        {card}
      </ReorderList>
    </div>,
  );
  await expect.element(page.getByText('Card0', { exact: true })).toBeVisible();
  const scroller = document.querySelector('ul')!.parentElement!;
  const drawn = () => [...document.querySelectorAll<HTMLElement>('li')];
  // The first card that begins below 250, the middle of the view. With cards of at most 130 it
  // begins at about 380 at the latest, and is still in sight after moving down by 100.
  const middle = () => drawn().find((item) => item.getBoundingClientRect().top > 250)!;
  const scrollBy = async (top: number) => {
    scroller.scrollBy({ top });
    // One frame lets the list hear of the scroll, the next lets it draw.
    await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  };
  // Jumps over thousands of cards that have not been drawn, whose heights the list can't have
  // measured.
  await scrollBy(300_000);
  // Even of the lowest cards, 40 pixels high, only about 14 fit into the view; the rest of the 40
  // is leeway for spare ones beyond its edges.
  expect(drawn().length).toBeLessThan(40);
  // Back up, over cards that have never been seen.
  for (let step = 0; step < 20; step++) {
    // The element itself is kept, not its name. If a card drawn above it turned out higher or
    // lower than assumed and nothing made up for it, its distance would differ from 100; half a
    // pixel is allowed.
    const [seen, top] = [middle(), middle().getBoundingClientRect().top];
    await scrollBy(-100);
    expect(seen.getBoundingClientRect().top).toBeCloseTo(top + 100, 0);
  }
});

test('a card is carried to the edge of a long list, on and on, and lands where it is let go', async () => {
  const moved = vi.fn();
  hide = showInTest(
    <div style={{ height: 500, overflowY: 'auto' }}>
      <ReorderList items={cards} idOf={itself} nameOf={itself} onMoved={moved}>
        {card}
      </ReorderList>
    </div>,
  );
  await expect.element(page.getByText('Card0', { exact: true })).toBeVisible();
  const scroller = document.querySelector('ul')!.parentElement!;
  const finger = pointerInTest('touch');
  await finger.down(centreOf(item('Card1')));
  await pass(600);
  // Ten pixels from the lower edge of the view, where holding still keeps the list scrolling.
  await finger.moveTo({ x: 100, y: 490 });
  // The scrolling runs on real frames, so a slow machine gets up to two minutes.
  await expect.poll(() => scroller.scrollTop, { timeout: 120_000 }).toBeGreaterThan(3_000);
  // Back in the middle the scrolling ends, and the place for the card can come to rest.
  await finger.moveTo({ x: 100, y: 250 });
  // The place kept free for the card. Card1 is 50 high and held by its middle, so with the finger
  // at 250 its upper edge is at 225, which the place is compared with. Half of the longest card is
  // 65.
  const room = () => document.querySelector('[data-room]')!.getBoundingClientRect();
  await atRest(document.body);
  // As far away as half of the longest card, at most.
  await expect.poll(() => Math.abs(room().top - 225)).toBeLessThan(70);
  const tops = (item: Element) => item.getBoundingClientRect().top;
  // The nearest card below the free place, by position on the screen. Its label holds its number,
  // from which the expected index follows.
  const next = [...document.querySelectorAll('li')]
    .filter((item) => tops(item) > room().top)
    .sort((a, b) => tops(a) - tops(b))[0]!.ariaLabel!;
  expect(scroller.scrollTop).toBeGreaterThan(2_900);
  await finger.up();
  await pass(600);
  // Card1 was taken from above, so whatever follows it moves up by one. If Card45 is next, the
  // card lands at index 44.
  expect(moved.mock.calls).toEqual([[1, Number(next.slice(4)) - 1]]);
});

const columns = Array.from({ length: 6 }, (_, index) => `Column${index}`);

interface LongBoardProps {
  onMoved: (moved: Moved) => void;
  /**
   * 340 nearly fills the view of 350, so one column is seen at a time; with 65, five fit in.
   */
  width?: number;
}

/** Columns as wide as the screen, of which only the near ones are drawn. The first one has a card. */
function LongBoard({ onMoved, width = 340 }: LongBoardProps) {
  return (
    <ReorderArea onMoved={onMoved}>
      <div style={{ width: 350, overflowX: 'auto' }}>
        <ReorderList
          kind="column"
          listId="columns"
          direction="horizontal"
          items={columns}
          idOf={itself}
          nameOf={itself}
        >
          {(name) => column(name, width)}
        </ReorderList>
      </div>
    </ReorderArea>
  );
}
/**
 * Only the first column has a card, so wherever Ada lands in another one, its index is 0.
 */
const column = (name: string, width: number) => (
  <div style={{ width, height: 300 }}>
    <ReorderList
      kind="card"
      listId={name}
      items={name === 'Column0' ? ['Ada'] : []}
      idOf={itself}
      nameOf={itself}
      style={{ height: 300 }}
    >
      {row}
    </ReorderList>
  </div>
);

test.each(['touch', 'mouse', 'keys'] as const)(
  'by %s a card goes from the first column to the last',
  async (by) => {
    const moved = vi.fn();
    hide = showInTest(<LongBoard onMoved={moved} />);
    await expect.element(page.getByText('Ada')).toBeVisible();
    const scroller = document.querySelector('ul')!.parentElement!;
    if (by === 'keys') {
      (item('Ada') as HTMLElement).focus();
      // Space, then one arrow for each of the five columns after the first, then Space again.
      for (const key of [' ', ...columns.slice(1).map(() => '{ArrowRight}'), ' ']) {
        await userEvent.keyboard(key);
        await pass(60);
      }
    } else {
      const pointer = pointerInTest(by);
      await pointer.down(centreOf(item('Ada')));
      if (by === 'touch') await pass(600);
      // Five pixels from the right side of the 350 wide view, which makes the board scroll for as
      // long as the pointer stays.
      await pointer.moveTo({ x: 345, y: 100 });
      const end = scroller.scrollWidth - scroller.clientWidth;
      await expect.poll(() => scroller.scrollLeft, { timeout: 120_000 }).toBeGreaterThan(end - 2);
      // With the board scrolled to its end, the last column reaches from 10 to 350, and 175 is
      // well inside it.
      await pointer.moveTo({ x: 175, y: 100 });
      await pointer.up();
    }
    await expect
      .poll(() => moved.mock.calls)
      .toMatchObject([[{ id: 'Ada', to: { list: 'Column5', index: 0 } }]]);
    // Lets the timers of the landing run out before the component is taken away.
    await pass(600);
  },
);

test.each([
  ['ltr', '{ArrowRight}', '{ArrowLeft}'],
  ['rtl', '{ArrowLeft}', '{ArrowRight}'],
])(
  'where one reads %s, a card that keys have taken too far goes back column by column',
  async (dir, on, back) => {
    document.documentElement.dir = dir;
    const moved = vi.fn();
    hide = showInTest(<LongBoard onMoved={moved} width={65} />);
    await expect.element(page.getByText('Ada')).toBeVisible();
    (item('Ada') as HTMLElement).focus();
    // Three steps on lead to Column3, two back to Column1. From right to left the left arrow is
    // the one that leads on.
    for (const key of [' ', on, on, on, back, back, ' ']) {
      await userEvent.keyboard(key);
      await pass(60);
    }
    await expect.poll(() => moved.mock.calls).toMatchObject([[{ to: { list: 'Column1', index: 0 } }]]);
    await pass(600);
  },
);

test('a card that is held at a board’s side lands in the column that has just come', async () => {
  const moved = vi.fn();
  hide = showInTest(<LongBoard onMoved={moved} />);
  await expect.element(page.getByText('Ada')).toBeVisible();
  const scroller = document.querySelector('ul')!.parentElement!;
  const finger = pointerInTest('touch');
  await finger.down(centreOf(item('Ada')));
  await pass(600);
  await finger.moveTo({ x: 345, y: 100 });
  await pass(200);
  await atRest(scroller);
  // The second column's end, at the side itself.
  await expect.poll(() => scroller.scrollLeft).toBe(2 * 340 - 350);
  // Scrolled by 330, the second column reaches from 10 to 350. It has come under the finger at
  // 345, which lets go without having moved again.
  await finger.up();
  await pass(600);
  expect(moved.mock.calls).toMatchObject([[{ to: { list: 'Column1' } }]]);
});

test.each(['touch', 'mouse'] as const)(
  'by %s a card that is carried straight down near a board’s side calls no column',
  async (by) => {
    hide = showInTest(<LongBoard onMoved={vi.fn()} />);
    await expect.element(page.getByText('Ada')).toBeVisible();
    // Watched from before the press, so that no scroll during the drag is missed.
    const scroll = vi.spyOn(document.querySelector('ul')!.parentElement!, 'scrollBy');
    const pointer = pointerInTest(by);
    // In the middle of the first row's height and towards the board's right side, so the drag
    // begins close to where holding a card would scroll.
    await pointer.down({ x: 300, y: 24 });
    if (by === 'touch') await pass(600);
    // A hand drifts.
    await pointer.moveTo({ x: 312, y: 250 });
    await pass(400);
    // Asked while the card is still held, after twice the 200 ms that the test before allows for a
    // column to come.
    expect(scroll).not.toHaveBeenCalled();
    await pointer.up();
    await pass(600);
  },
);

test('the arrow keys take a card along its list and over to the next one', async () => {
  hide = showInTest(<Board />);
  await expect.element(page.getByText('Ada')).toBeVisible();
  const lists = () => [...document.querySelectorAll('section')].map((list) => list.textContent).join(' ');
  const press = async (...keys: string[]) => {
    for (const key of keys) {
      await userEvent.keyboard(key);
      await pass(60);
    }
  };
  (item('Ada') as HTMLElement).focus();
  // To the right Ada comes to place 1, above Cleo, and one step down puts it behind.
  await press(' ', '{ArrowRight}', '{ArrowDown}', ' ');
  const heard = () => document.querySelector('[id^="DndLiveRegion"]')?.textContent;
  await expect.poll(heard).toBe('Inside Right. Put down Ada at place 2 of 2.');
  // The space at the end is there because the third list is empty.
  await expect.poll(lists).toBe('Ben CleoAda ');
  (item('Ada') as HTMLElement).focus();
  // From Right on to None, then back by way of Right to Left, where Ada lands above Ben.
  await press(' ', '{ArrowRight}', '{ArrowLeft}', '{ArrowLeft}', ' ');
  await expect.poll(lists).toBe('AdaBen Cleo ');
});

test('a row lands before, inside or after another, where that one takes it', async () => {
  const dropped = vi.fn();
  const names = ['Ada', 'Ben', 'Cleo'];
  hide = showInTest(
    <DropArea>
      {names.map((name) => (
        <DraggableDropTarget
          key={name}
          id={name}
          value={name}
          name={name}
          hasBefore={name === 'Ada'}
          accepts={(_, zone) => !(name === 'Ben' && zone === 'inside')}
          onDropped={(dragged, zone) => dropped(dragged, zone, name)}
        >
          {row(name)}
        </DraggableDropTarget>
      ))}
    </DropArea>,
  );
  await expect.element(page.getByText('Ada')).toBeVisible();
  const group = (name: string) => page.getByRole('group', { name }).element();
  // A row is taken by its middle and let go `offset` below the middle of another. On a row of 48
  // pixels, 0 means inside, 15 after and -15 before, which only Ada offers.
  const to = (name: string, offset: number) => {
    const { x, y } = centreOf(group(name));
    return { x, y: y + offset };
  };
  // A drop is only recorded and the rows stay in order, so each drag starts from the same layout.
  await drag('touch', group('Ada'), to('Cleo', 0));
  await drag('mouse', group('Ada'), to('Cleo', 15));
  await drag('mouse', group('Cleo'), to('Ada', -15));
  await drag('mouse', group('Cleo'), to('Ben', 0));
  expect(dropped.mock.calls).toEqual([
    ['Ada', 'inside', 'Cleo'],
    ['Ada', 'after', 'Cleo'],
    ['Cleo', 'before', 'Ada'],
    // On its way Ben showed the place after it, and refusing the one inside leaves that.
    ['Cleo', 'after', 'Ben'],
  ]);
  dropped.mockReset();
  (group('Ada') as HTMLElement).focus();
  // Ben refuses the place inside and has none before it, so the first step down leads behind Ben
  // and the second into Cleo.
  for (const key of [' ', '{ArrowDown}', '{ArrowDown}', ' ']) {
    await userEvent.keyboard(key);
    await pass(60);
  }
  expect(dropped.mock.calls).toEqual([['Ada', 'inside', 'Cleo']]);
});

test('a small copy hangs beside the finger, and below all rows is the end', async () => {
  const dropped = vi.fn();
  const names = ['Ada', 'Ben'];
  hide = showInTest(
    <DropArea>
      {names.map((name) => (
        <DraggableDropTarget
          key={name}
          id={name}
          value={name}
          name={name}
          accepts={() => true}
          onDropped={() => {}}
          feedback={() => <i style={{ display: 'block', width: 60, height: 40 }}>{name}</i>}
        >
          {row(name)}
        </DraggableDropTarget>
      ))}
      <DropTarget id="end" name="Ben" isEnd accepts={(dragged) => dragged !== 'Ben'} onDropped={dropped} />
    </DropArea>,
  );
  await expect.element(page.getByText('Ada')).toBeVisible();
  const start = centreOf(page.getByRole('group', { name: 'Ada' }).element());
  const finger = pointerInTest('touch');
  await finger.down(start);
  await pass(600);
  // The copy is the only `i` on the page, and is there only during a drag.
  const copy = () => document.querySelector('i')!.getBoundingClientRect();
  // The copy is 40 high, so 20 below its upper edge is its middle, which has to be level with the
  // finger.
  const hangsAt = async (x: number, y: number) => {
    await finger.moveTo({ x, y });
    await expect.poll(() => copy().top + 20).toBeCloseTo(y, 0);
    return copy().left;
  };
  // The copy begins 12 pixels to the right of the finger.
  expect(await hangsAt(40, 150)).toBeCloseTo(52, 0);
  // Here 12 to the right would push the 60 wide copy out of the window, so it is held back and
  // ends 8 pixels before the side: 68 less 60.
  expect(await hangsAt(window.innerWidth - 20, 250)).toBeCloseTo(window.innerWidth - 68, 0);
  await finger.up();
  await pass(600);
  // Ben is let go below the rows too, but the end refuses it, so that Ada remains the only one
  // dropped.
  await drag('touch', page.getByRole('group', { name: 'Ben' }).element(), { x: 100, y: 250 });
  expect(dropped.mock.calls.map(([dragged]) => dragged)).toEqual(['Ada']);
});

/** Things on the places of a grid: two lines of three. */
function Grid({ onDropped }: { onDropped: (thing: string, place: string) => void }) {
  return (
    <DropArea rules={gridRules}>
      <div style={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)' }}>
        {['A', 'B', 'C', 'D', 'E', 'F'].map((name) => (
          <GridPlace key={name} name={name} onDropped={(thing) => onDropped(thing, name)} />
        ))}
      </div>
    </DropArea>
  );
}

/**
 * The thing is drawn in place A whatever is dropped, so each drag on the grid starts from there.
 */
function GridPlace({ name, onDropped }: { name: string; onDropped: (thing: string) => void }) {
  const { ref, isOver } = useGridPlace({ id: name, name, disabled: false, onDropped });
  return (
    <div ref={ref} style={{ height: 80 }} data-over={isOver || undefined}>
      {name === 'A' && <GridThing />}
    </div>
  );
}

function GridThing() {
  const thing = useDragInGrid({ id: 'Ada', value: 'Ada', name: 'Ada', feedback: () => <b>Ada</b> });
  return (
    <button type="button" {...thing} onClick={() => tapped('Ada')}>
      Ada
    </button>
  );
}

test('on a grid a thing goes to the place under the mouse, and with the arrow keys four ways', async () => {
  const dropped = vi.fn();
  hide = showInTest(<Grid onDropped={dropped} />);
  const thing = page.getByRole('button', { name: 'Ada' });
  await expect.element(thing).toBeVisible();
  // A press that doesn't move 6 pixels stays a click.
  await thing.click();
  expect(tapped.mock.calls).toEqual([['Ada']]);
  const { x, y } = centreOf(thing.element());
  // One column to the right and one line of 80 pixels down: from A to E.
  await drag('mouse', thing.element(), { x: x + window.innerWidth / 3, y: y + 80 });
  // Three steps to the right lead from A over B and C to D, the first place of the second line.
  (thing.element() as HTMLElement).focus();
  // At the end of a line the next one begins.
  for (const key of [' ', '{ArrowRight}', '{ArrowRight}', '{ArrowRight}', ' ']) {
    await userEvent.keyboard(key);
    await pass(60);
  }
  // From A over B, E, D and A to D: each of the four arrows is used, and the last step ends on the
  // second line.
  for (const key of [' ', '{ArrowRight}', '{ArrowDown}', '{ArrowLeft}', '{ArrowUp}', '{ArrowDown}', ' ']) {
    await userEvent.keyboard(key);
    await pass(60);
  }
  expect(dropped.mock.calls).toEqual([
    ['Ada', 'E'],
    ['Ada', 'D'],
    ['Ada', 'D'],
  ]);
  // Still only the click from the start: neither the mouse drag nor the presses of the space bar
  // that lift and put down have clicked the button.
  expect(tapped).toHaveBeenCalledTimes(1);
});
