/*
 * Opens sheets in a real browser and checks them through layout, focus and pointer input. Each
 * test mounts a page, opens a sheet over it with openSheet, and then polls the DOM or awaits the
 * promise, since sheets animate and close over time. The soft keyboard is imitated by a mocked
 * visualViewport height followed by a resize event. Order matters at the start: the keyboard's
 * last height is remembered between sheets, so the test that needs it unknown has to run first.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { TapArea } from '../elements/tap_area.tsx';
import { showMessage } from '../message_bar/messages.ts';
import { atRest, centreOf, pointerInTest } from '../stack/pointer_in_test.ts';
import { showInTest } from '../stack/show_in_test.tsx';
import { openSheet } from './open_sheet.tsx';
import { showAboveSheet, useShownAboveSheet } from './show_above_sheet.ts';

/**
 * Set anew by each test to what showInTest returns. The empty function keeps the clean-up working
 * when a test fails before its page is shown.
 */
let hide = () => {};
afterEach(() => {
  hide();
  // All tests share one window, so fake timers or a mocked viewport left behind would change the
  // tests that follow.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * A page must be up before a sheet is opened: currentStack throws while no stack is set.
 */
async function show() {
  hide = showInTest(<button type="button">Beneath</button>);
  await expect.element(page.getByText('Beneath')).toBeVisible();
}

/**
 * Looks it up anew at each call. In spite of the `!` it gives null while no sheet is there, and
 * the polls for a closed sheet rely on that.
 */
const sheet = () => document.querySelector<HTMLElement>('[role="dialog"]')!;

async function swipe(from: { x: number; y: number }, down: number) {
  const finger = pointerInTest('touch');
  await finger.down(from);
  await finger.moveTo({ x: from.x, y: from.y + down });
  await finger.up();
}

// The first of all: nobody knows yet how high the keyboard is.
test('a sheet with a text field comes up together with the keyboard', async () => {
  await show();
  // However busy the machine is, the keyboard comes in time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Taken before the spy replaces it: the mock passes other queries on to it, and would call
  // itself without end if it went through window.
  const { matchMedia } = window;
  vi.spyOn(window, 'matchMedia').mockImplementation((query) =>
    query === '(pointer: coarse)' ? ({ matches: true } as MediaQueryList) : matchMedia(query),
  );
  const height = vi.spyOn(window.visualViewport!, 'height', 'get');
  const showKeyboard = (covered: number) => {
    height.mockReturnValue(window.innerHeight - covered);
    window.visualViewport!.dispatchEvent(new Event('resize'));
  };
  // biome-ignore lint/a11y/noAutofocus: as sheets do that ask for a text
  const ask = () => void openSheet(() => <input aria-label="Name" autoFocus />);
  const room = () => sheet().style.getPropertyValue('--keyboard-inset');

  ask();
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  // No height is remembered yet, so isUnknown holds the sheet back until the keyboard tells how
  // high it is.
  expect(sheet().getAnimations()[0]?.playState).toBe('paused');
  showKeyboard(280);
  await expect.poll(() => sheet().getAnimations()[0]?.playState).not.toBe('paused');
  expect(room()).toBe('280px');
  await userEvent.keyboard('{Escape}');
  // The keyboard has to be down before the next sheet asks, because useKeyboardPlace expects one
  // only while the present height is 0.
  showKeyboard(0);
  await expect.poll(sheet).toBeNull();

  // From now on its height is known.
  ask();
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  expect(room()).toBe('280px');
  // Real keys are connected, and none comes.
  await vi.advanceTimersByTimeAsync(500);
  // After 500 ms the wait ends with the height still 0. The remembered 280 is given up for what is
  // really covered, which is 0.
  await expect.poll(room).toBe('0px');
});

test('a sheet doesn’t stand on the keyboard of a text beneath it, which is on its way down', async () => {
  hide = showInTest(<textarea aria-label="Text" />);
  await userEvent.click(page.getByRole('textbox'));
  const height = vi.spyOn(window.visualViewport!, 'height', 'get');
  const showKeyboard = (covered: number) => {
    height.mockReturnValue(window.innerHeight - covered);
    window.visualViewport!.dispatchEvent(new Event('resize'));
  };
  showKeyboard(280);
  // Stops the 500 ms after which the old keyboard no longer counts as leaving. On a slow machine
  // they could run out before the resize, and the sheet would take up the 280.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Keeps each change and not just the last: a sheet that first stood at 280px and then sank would
  // end at 0px as well.
  const places: string[] = [];
  new MutationObserver(() => {
    const place = sheet()?.style.getPropertyValue('--keyboard-inset');
    if (place && place !== places.at(-1)) places.push(place);
  }).observe(document.body, { subtree: true, childList: true, attributes: true });
  void openSheet(() => <p>Choices</p>);
  await expect.element(page.getByText('Choices')).toBeVisible();
  showKeyboard(0);
  await atRest(sheet());
  expect(places).toEqual(['0px']);
});

test('a sheet returns what it is closed with, and nothing when dismissed', async () => {
  await show();
  const chosen = openSheet<number>((close) => (
    <button type="button" onClick={() => close(7)}>
      Seven
    </button>
  ));
  await userEvent.click(page.getByText('Seven'));
  expect(await chosen).toBe(7);

  const escaped = openSheet<number>(() => <p>Escape me</p>);
  await userEvent.keyboard('{Escape}');
  expect(await escaped).toBeUndefined();
});

test('dragging a sheet down closes it and returns nothing; a small drag does not', async () => {
  await show();
  // Tells a sheet that is still open from a dismissed one, whose promise gives undefined.
  let result: unknown = 'open';
  void openSheet(() => <p style={{ height: 300 }}>Pull me</p>, { title: 'Pulled' }).then((value) => {
    result = value;
  });
  await expect.element(page.getByText('Pull me')).toBeVisible();
  await atRest(sheet());
  const { top } = sheet().getBoundingClientRect();
  // Letting go closes the sheet beyond a quarter of its height, or after a quick throw. With the
  // 300 pixels of content in full view a quarter is at least 75, so 30 springs back, while the 200
  // below are enough for any sheet under 800.
  await swipe({ x: 100, y: top + 40 }, 30);
  await expect.poll(() => sheet().getBoundingClientRect().top).toBeCloseTo(top, 0);
  expect(result).toBe('open');
  await swipe({ x: 100, y: top + 40 }, 200);
  await expect.poll(() => result).toBeUndefined();
});

test('scrolled content scrolls back before the sheet moves', async () => {
  await show();
  const closed = vi.fn();
  void openSheet(() => <p style={{ height: 3000 }}>Long</p>).then(closed);
  await expect.element(page.getByText('Long')).toBeVisible();
  await atRest(sheet());
  const scroller = page.getByText('Long').element().parentElement!;
  // More than the 300 pixels of the swipe, so the content doesn't reach its start on the way,
  // where the sheet could be pulled.
  scroller.scrollTop = 900;
  await swipe({ x: 100, y: 200 }, 300);
  await expect.poll(() => scroller.scrollTop).toBeLessThan(900);
  expect(closed).not.toHaveBeenCalled();
});

test('a sheet with a text field stays above the soft keyboard', async () => {
  await show();
  void openSheet(() => (
    <>
      <input aria-label="Name" />
      <TapArea role="radio" aria-checked={false}>
        Board
      </TapArea>
    </>
  ));
  await expect.element(page.getByLabelText('Name')).toBeVisible();
  await atRest(sheet());
  const keyboard = 300;
  const height = vi.spyOn(window.visualViewport!, 'height', 'get');
  height.mockReturnValue(window.innerHeight - keyboard);
  window.visualViewport!.dispatchEvent(new Event('resize'));
  const field = page.getByLabelText('Name').element();
  await expect
    .poll(() => field.getBoundingClientRect().bottom)
    .toBeLessThanOrEqual(window.innerHeight - keyboard);
  // It doesn't fall from under a finger that chooses something, either.
  await userEvent.click(field);
  // The tap must leave the focus in the field, or the keyboard would go and the sheet would sink
  // under the finger.
  await userEvent.click(page.getByRole('radio'));
  await expect.element(field).toHaveFocus();
  height.mockRestore();
  window.visualViewport!.dispatchEvent(new Event('resize'));
  await expect.poll(() => field.getBoundingClientRect().bottom).toBeGreaterThan(window.innerHeight - 100);
});

test('a message makes way for what opens over it, and the next one comes', async () => {
  await show();
  showMessage('Ideas restored');
  showMessage('Not saved');
  await expect.element(page.getByText('Ideas restored')).toBeVisible();
  // openSheet dismisses only the message that is shown; the waiting one then takes its turn.
  void openSheet(() => <p>Sheet</p>);
  await expect.element(page.getByText('Ideas restored')).not.toBeInTheDocument();
  await expect.element(page.getByText('Not saved')).toBeVisible();
});

test('a double tap opens a sheet: its second half neither closes it nor taps what comes up', async () => {
  // Keeps the sheet in its opening phase for the whole test, however slow the machine is.
  const slow = document.createElement('style');
  slow.textContent = '* { animation-duration: 999s !important }';
  document.head.append(slow);
  onTestFinished(() => slow.remove());
  hide = showInTest(
    <button type="button" onClick={() => void openSheet(() => 'Choices')}>
      Open
    </button>,
  );
  await expect.element(page.getByText('Open')).toBeVisible();
  const place = centreOf(page.getByText('Open').element());
  const finger = pointerInTest('touch');
  const taps = vi.fn();
  await finger.tap(place);
  await expect.poll(sheet).not.toBeNull();
  // Listens at the window in the capture phase, so the second tap is counted even if it is kept
  // from what lies below.
  window.addEventListener('click', taps, { capture: true, once: true });
  await finger.tap(place, 200);
  await expect.poll(() => taps.mock.calls).toHaveLength(1);
  expect(sheet().dataset.phase).toBe('opening');
  await finger.tap({ x: place.x + 100, y: place.y + 100 }, 200);
  await expect.poll(() => sheet()?.dataset.phase).toBe('closing');
});

test('what a finger has pressed gets the tap, though the sheet has gone down with the keyboard meanwhile', async () => {
  await show();
  const taps: string[] = [];
  const button = (name: string) => (
    <button type="button" style={{ display: 'block', height: 60 }} onClick={() => taps.push(name)}>
      {name}
    </button>
  );
  void openSheet(() => (
    <>
      <p style={{ height: 40 }}>Words</p>
      {button('First')}
      {button('Second')}
    </>
  )).then(() => taps.push('closed'));
  await expect.element(page.getByText('Words')).toBeVisible();
  await atRest(sheet());
  const finger = pointerInTest('touch');
  for (const name of ['Words', 'First', 'Second']) {
    const place = centreOf(page.getByText(name).element());
    // Moves the sheet by the height of one button right after the press. A finger that pressed the
    // middle of Second is then let go over the middle of First, yet Second must get the tap.
    const goDown = () => sheet().style.setProperty('translate', '0 60px');
    const ended = new Promise((resolve) =>
      window.addEventListener('click', resolve, { capture: true, once: true }),
    );
    window.addEventListener('pointerdown', goDown, { once: true });
    await finger.tap(place);
    await ended;
    sheet().style.removeProperty('translate');
  }
  await expect.poll(() => taps).toEqual(['First', 'Second']);
});

function About({ show }: { show: () => () => void }) {
  useShownAboveSheet(show);
  return 'Choices';
}

test.each([false, true])(
  'a list makes room for a sheet about one of its rows, and is back afterwards unless somebody has scrolled: %s',
  async (hasScrolled) => {
    const names = Array.from({ length: 60 }, (_, at) => `Row ${at + 1}`);
    const height = 50;
    hide = showInTest(
      <ul style={{ margin: 0, blockSize: '100%', overflow: 'auto' }}>
        {names.map((name) => (
          <li key={name} style={{ blockSize: height }}>
            {name}
          </li>
        ))}
      </ul>,
    );
    await expect.element(page.getByText('Row 12')).toBeVisible();
    // Row 12. Its bottom lies at 12 × 50 = 600 in the list, so at 540 once the list is scrolled by
    // 60, if the list starts at the top of the window. To end at 300 it needs 240 more, which
    // makes scrollTop 300.
    const row = [...document.querySelectorAll('li')][11]!;
    const list = row.parentElement!;
    list.scrollTop = 60;
    const free = 300;
    // Made once, outside the component: a new function at each render would run the effect again,
    // scrolling back and forth.
    const show = () => showAboveSheet(row, free);
    void openSheet(() => <About show={show} />);
    await expect.poll(() => row.getBoundingClientRect().bottom).toBe(free);
    const shown = list.scrollTop;
    if (hasScrolled) list.scrollTop += 100;
    await userEvent.keyboard('{Escape}');
    await expect.poll(sheet).toBeNull();
    // Scrolled by 100 the list is no longer where showAboveSheet left it, so it stays; otherwise
    // it returns to 60.
    expect(list.scrollTop).toBe(hasScrolled ? shown + 100 : 60);
  },
);
