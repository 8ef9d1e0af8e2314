/*
 * Drives the whole stack in a real browser and compares what is drawn with the address and the
 * browser's history. `show` puts a route table on the screen at a given address; calling `hide`
 * and then `showInTest` again imitates a reload, because `history.state` outlives the React tree.
 * The browser goes back asynchronously, so tests wait with `historyInStep`, `goBack` or a poll,
 * while `holdStepBack` stretches that gap on purpose. The variables at the top level are shared by
 * the tests, so a test that changes one has to leave it fit for the next.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { seeded } from '~/base/testing/chance.ts';
import { NuvexAppBar } from '../app_bar/nuvex_app_bar.tsx';
import { openSheet } from '../sheet/open_sheet.tsx';
import { currentStack } from './current_stack.ts';
import { navigate, pop, push, pushForResult, resume } from './navigation.ts';
import { atRest, centreOf, pointerInTest } from './pointer_in_test.ts';
import type { RouteTable } from './route_table.ts';
import { showInTest } from './show_in_test.tsx';
import { useBackEnds, useCloseGuard, useClosingWork, usePage } from './use_page.ts';
import { watchReach } from './watch_reach.ts';

/**
 * `Draft` asks this anew whenever something tries to close it. A test that sets it to false has to
 * set it back, or the page can't be left.
 */
let mayLeave = true;
const saved: string[] = [];

/**
 * The count lives in this component's state alone. So a count above 0 that is still there later
 * shows that the page stayed mounted, and a 0 fits one that was drawn anew. The second button
 * closes the page with a value, which `pushForResult` hands to the opener.
 */
function Counter({ name }: { name: string }) {
  const [count, setCount] = useState(0);
  const current = usePage<string>();
  return (
    <>
      <h1>{name}</h1>
      <button type="button" onClick={() => setCount(count + 1)}>
        {name} {current.parameters.get('id')} counted {count}
      </button>
      <button type="button" onClick={() => current.close(`${name} chose`)}>
        Choose in {name}
      </button>
    </>
  );
}

function Draft() {
  useCloseGuard(() => mayLeave);
  // The delay makes this work outlast the closing itself. An opener that went on without waiting
  // would find `saved` still empty.
  useClosingWork(async () => {
    await new Promise((resolve) => setTimeout(resolve, 20));
    saved.push('draft');
  });
  return <h1>Draft</h1>;
}

function WithMenu() {
  const [isOpen, setOpen] = useState(false);
  // While the menu is open, a step back is spent on closing it and doesn't reach the page.
  useBackEnds(isOpen, () => setOpen(false));
  return (
    <button type="button" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
      Menu
    </button>
  );
}

let rows: readonly string[] = [];

/** Its rows come a moment later, as from the core. */
function Rows() {
  const [loaded, setLoaded] = useState<readonly string[]>([]);
  useEffect(() => {
    // `rows` is read when the timer fires, not when the module loads, so a test can swap the list
    // between two mounts.
    const timer = setTimeout(() => setLoaded(rows), 20);
    return () => clearTimeout(timer);
  }, []);
  return (
    <ul style={{ blockSize: '100%', margin: 0, overflow: 'auto' }}>
      {loaded.map((name) => (
        <li key={name} data-id={name} style={{ blockSize: 50 }}>
          {name}
        </li>
      ))}
    </ul>
  );
}

/** Opens at its third column by itself, and shows the number that it kept. */
function Columns() {
  const current = usePage();
  const [number, setNumber] = useState(() => current.kept<number>('number') ?? 0);
  // A number of 0 isn't kept, and the state above falls back to 0 when nothing was kept, so both
  // cases show the same.
  useEffect(() => (number ? current.keep('number', number) : undefined), [current, number]);
  const board = useRef<HTMLDivElement>(null);
  // This runs at every mount, also after a reload. A restored position has to win over these 600
  // pixels, even when that position is 0.
  useLayoutEffect(() => {
    board.current!.scrollLeft = 600;
  }, []);
  return (
    <div ref={board} style={{ blockSize: '100%', overflowX: 'auto' }}>
      <button type="button" style={{ inlineSize: 3000 }} onClick={() => setNumber(number + 1)}>
        Shows {number}
      </button>
    </div>
  );
}

/**
 * It has no `entrance`, so the address opens at once. The two tab paths are ordinary routes too.
 * Of the others only `/trash` stays inside the tab, and only `/font_picker` closes by Escape; the
 * tests rely on these differences.
 */
const table: RouteTable = {
  routes: {
    '/home': { page: () => <Counter name="Home" /> },
    '/favorite': { page: () => <Counter name="Favorites" /> },
    '/trash': { page: () => <Counter name="Folder" />, inTab: true },
    '/docs': { page: () => <Counter name="Document" /> },
    '/settings': { page: () => <Draft /> },
    '/font_picker': { page: () => <Counter name="Fonts" />, closesByEscape: true },
    '/SignInScreen': { page: () => <h1>Sign in</h1>, motion: 'fade' },
  },
  tabs: {
    paths: ['/home', '/favorite'],
    // The pages end 60 pixels above the bottom, which leaves the tab buttons uncovered and
    // clickable while a page is open inside the tab.
    shell: ({ select, pages }) => (
      <>
        <div style={{ position: 'absolute', inset: '0 0 60px' }}>{pages}</div>
        <nav style={{ position: 'absolute', bottom: 0 }}>
          <button type="button" onClick={() => select('/home')}>
            Home tab
          </button>
          <button type="button" onClick={() => select('/favorite')}>
            Favorites tab
          </button>
        </nav>
      </>
    ),
  },
  // It draws an `h1` like the other routes, because `show` waits for one.
  missing: () => <h1>No such page</h1>,
};

let hide: () => void = () => {};
/**
 * The old stack goes first, so that two never listen to the same history. Writing `null` as the
 * state drops what earlier pages kept, so the new stack has only the address to go by. A page
 * without an `h1` would make the wait at the end fail; tests with such pages call `showInTest`
 * themselves.
 */
async function show(address: string, routes = table) {
  hide();
  history.replaceState(null, '', address);
  hide = showInTest(routes);
  await expect.poll(() => document.querySelector('h1')).not.toBeNull();
}
afterEach(async () => {
  // A step back that is still under way would otherwise arrive in the middle of the next test.
  await historyInStep();
  hide();
});

/** Keeps the next step back under way until it may arrive, as a slow device does. */
function holdStepBack() {
  // The real method is bound before the spy replaces it, so `arrive` can still make the step that
  // was held. Only one call is caught; later ones reach the browser as usual.
  const go = history.go.bind(history);
  let steps: number | undefined;
  vi.spyOn(history, 'go').mockImplementationOnce((asked) => {
    steps = asked;
  });
  return {
    isUnderWay: () => expect.poll(() => steps).toBeDefined(),
    async arrive() {
      // The listener has to be there before `go` is called, and the wait ends with the event, not
      // with the screen. What the stack does in answer may take longer, so callers poll or wait
      // for `historyInStep` afterwards.
      const arrived = new Promise((resolve) =>
        addEventListener('popstate', resolve, { capture: true, once: true }),
      );
      go(steps);
      await arrived;
    },
  };
}

/** Resolves when the browser's history has caught up: going back earlier would leave the test's page. */
const historyInStep = () =>
  expect
    .poll(() => [
      history.state?.ids.join(),
      currentStack()
        .path.flatMap((layer) => [layer, ...layer.innerSteps])
        .map(({ id }) => id)
        .join(),
    ])
    .toSatisfy(([written, open]) => written === open);

async function goBack() {
  await historyInStep();
  // Resolves when the browser has moved, even if the page then refuses to close. Whether something
  // has left the screen has to be checked separately.
  const arrived = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }));
  history.back();
  await arrived;
}

const heading = (name: string) => page.getByRole('heading', { name, exact: true });
const address = () => location.pathname + location.search;

test('lower pages keep their state, and back and forward move through them', async () => {
  await show('/home');
  await userEvent.click(page.getByText('Home counted 0'));
  push('/docs?id=a');
  await expect.element(heading('Document')).toBeVisible();
  await expect.poll(address).toBe('/docs?id=a');
  // Home is covered but still mounted: the count of 1 is there again after going back, where a
  // page drawn anew would show 0.
  await expect.element(page.getByText('Home counted 1')).not.toBeVisible();

  await goBack();
  await expect.element(page.getByText('Home counted 1')).toBeVisible();
  await expect.element(heading('Document')).not.toBeInTheDocument();

  // Going back has removed the document, so this step has to build it again, with its `id` from
  // the address.
  history.forward();
  await expect.element(page.getByText('Document a counted 0')).toBeVisible();
  await expect.poll(address).toBe('/docs?id=a');
  await pop();
  await expect.poll(address).toBe('/home');
});

test('a page returns a value, and nothing when the person goes back', async () => {
  await show('/home');
  const chosen = pushForResult<string>('/docs');
  await userEvent.click(page.getByText('Choose in Document'));
  expect(await chosen).toBe('Document chose');

  // A page can also be given as a function. It then has no route, yet going back must still settle
  // the promise of its opener.
  const drawn = pushForResult(() => <Counter name="Picker" />);
  await expect.element(heading('Picker')).toBeVisible();
  await goBack();
  expect(await drawn).toBeUndefined();
});

test('Escape closes a page that serves another, and leaves that one open', async () => {
  await show('/home');
  push('/docs?id=a');
  const chosen = pushForResult('/font_picker');
  await expect.element(heading('Fonts')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(await chosen).toBeUndefined();
  // The page below has no `closesByEscape`, so this second press must change nothing.
  await userEvent.keyboard('{Escape}');
  await expect.poll(address).toBe('/docs?id=a');
  await expect.element(heading('Document')).toBeVisible();
});

test('a page that opens as another closes takes its place in the history', async () => {
  await show('/home');
  const first = pushForResult('/docs?id=1');
  await expect.poll(address).toBe('/docs?id=1');
  // With Home and the first document open, say the length is n. The second document must leave it
  // at n; an entry put on top of the first one's would make it n + 1. Going back then has to lead
  // to Home, not to the closed document.
  const { length } = history;
  // Not awaited, so that the push below may come while the browser is still on its way back.
  void pop();
  await first;
  push('/docs?id=2');
  await expect.poll(address).toBe('/docs?id=2');
  expect(history.length).toBe(length);
  await goBack();
  await expect.poll(address).toBe('/home');
});

test('each tab keeps its own pages, and a second tap leads to its first', async () => {
  await show('/home');
  push('/trash?id=x');
  await expect.element(page.getByText('Folder x counted 0')).toBeVisible();
  await userEvent.click(page.getByText('Favorites tab'));
  await expect.element(heading('Favorites')).toBeVisible();
  await expect.poll(address).toBe('/favorite');
  await userEvent.click(page.getByText('Home tab'));
  await expect.element(heading('Folder')).toBeVisible();
  await expect.poll(address).toBe('/trash?id=x');
  // The Home tab is already selected here, so this tap closes the folder, whereas the one before
  // only brought it back.
  await userEvent.click(page.getByText('Home tab'));
  await expect.element(heading('Home')).toBeVisible();
  await expect.element(heading('Folder')).not.toBeInTheDocument();
});

test('a reload opens the same pages, the covered ones when they come into sight', async () => {
  await show('/home');
  push('/docs?id=b');
  await expect.poll(address).toBe('/docs?id=b');
  hide();
  hide = showInTest({ ...table, entrance: '/SignInScreen' });
  await expect.element(heading('Sign in')).toBeVisible();
  // The entrance is drawn without touching the address, which still says what `resume` is to open.
  expect(address()).toBe('/docs?id=b');
  resume('/home');
  await expect.element(page.getByText('Document b counted 0')).toBeVisible();
  // After a reload the lower page is known from the history but not yet mounted. It is drawn only
  // when the step back uncovers it.
  await expect.element(heading('Home')).not.toBeInTheDocument();
  await goBack();
  await expect.element(heading('Home')).toBeVisible();
});

test('a reload begins a page at the row that stood at its top, whatever has become of those above', async () => {
  const withRows = { ...table, routes: { '/docs': { page: () => <Rows /> } } };
  const row = (name: string) => document.querySelector(`[data-id="${name}"]`);
  rows = Array.from({ length: 100 }, (_, at) => `row ${at}`);
  hide();
  history.replaceState(null, '', '/docs');
  hide = showInTest(withRows);
  await expect.poll(() => row('row 0')).not.toBeNull();
  // Rows are 50 pixels high, so row 40 begins at 2000 and 2015 leaves it 15 pixels above the top
  // edge, hence the -15 at the end.
  row('row 0')!.parentElement!.scrollTop = 2015;
  await expect.poll(() => JSON.stringify(history.state)).toContain('row 40');
  hide();
  // Row 40 moves from index 40 to 33 and now begins at 1650. Restoring the plain offset of 2015
  // would show row 47 at the top instead, so the position must be tied to the row.
  rows = rows.slice(7);
  hide = showInTest(withRows);
  await expect.poll(() => row('row 40')?.getBoundingClientRect().top).toBe(-15);
});

test('a reload finds what a page showed, also sideways, and a page that is opened anew begins anew', async () => {
  const withColumns = { ...table, routes: { ...table.routes, '/docs': { page: () => <Columns /> } } };
  const board = () => page.getByRole('button', { name: /^Shows/ }).element().parentElement!;
  const shown = () => [board().textContent, board().scrollLeft];
  await show('/home', withColumns);
  push('/docs');
  await expect.poll(shown).toEqual(['Shows 0', 600]);
  // Back to its start, which isn't where it opens.
  for (const [number, left] of [
    [1, 0],
    [2, 1234],
  ] as const) {
    (board().firstElementChild as HTMLElement).click();
    board().scrollLeft = left;
    // The position reaches the history a little after the scrolling. Taking the stack down sooner
    // would leave the reload with an older one.
    await expect.poll(() => JSON.stringify(history.state)).toContain(`"aside":${left}}`);
    hide();
    hide = showInTest(withColumns);
    await expect.poll(shown).toEqual([`Shows ${number}`, left]);
  }
  // Leaving the page and pushing the same address makes a new visit, so neither the number 2 nor
  // the offset 1234 may come back.
  await goBack();
  push('/docs');
  await expect.poll(shown).toEqual(['Shows 0', 600]);
});

test('a step back that the browser has drawn itself has no second motion', async () => {
  const phases: (string | null)[] = [];
  const looks = new MutationObserver((changes) => {
    // A record names only the element, so the phase is read as it stands when the callback runs.
    for (const { target } of changes) phases.push((target as Element).getAttribute('data-phase'));
  });
  looks.observe(document, { subtree: true, attributeFilter: ['data-phase'] });
  onTestFinished(() => looks.disconnect());
  // The round with false shows that the observer does catch a closing motion; without it, the
  // silence of the second round would prove nothing.
  for (const isDrawn of [false, true]) {
    vi.spyOn(PopStateEvent.prototype, 'hasUAVisualTransition', 'get').mockReturnValue(isDrawn);
    await show('/home');
    push('/docs?id=a');
    await expect.poll(address).toBe('/docs?id=a');
    await goBack();
    await expect.element(heading('Document')).not.toBeInTheDocument();
    looks.takeRecords();
    // `splice(0)` hands over the collected phases and empties the list, so the second round
    // doesn't see those of the first.
    expect(phases.splice(0).includes('closing')).toBe(!isDrawn);
  }
  vi.restoreAllMocks();
});

test('a page is scrolled with keys as soon as it is open, and so is a sheet over it', async () => {
  rows = Array.from({ length: 100 }, (_, at) => `row ${at}`);
  hide();
  history.replaceState(null, '', '/docs');
  hide = showInTest({ ...table, routes: { '/docs': { page: () => <Rows /> } } });
  // Once the sheet is open there are two lists with the same rows, so the selector has to say
  // which one is meant.
  const top = (within: string) =>
    document.querySelector(`${within} [data-id="row 0"]`)?.getBoundingClientRect().top;
  await expect.poll(() => top('')).toBe(0);
  await userEvent.keyboard('{PageDown}');
  await expect.poll(() => top('')).toBeLessThan(-100);
  void openSheet(() => <Rows />);
  await expect.poll(() => top('[role="dialog"]')).toBeDefined();
  await userEvent.keyboard('{End}');
  await expect.poll(() => top('[role="dialog"]')).toBeLessThan(-100);
});

test.each(['//docs?id=//b', '///docs?id=//b'])(
  'an address with too many slashes, %s, is read as one without',
  async (given) => {
    // The origin is needed because the browser would read a bare `//docs` as the name of another
    // host. Only the slashes before the path are dropped; those in the parameter stay.
    await show(location.origin + given);
    await expect.element(page.getByText('Document //b counted 0')).toBeVisible();
    await expect.poll(address).toBe('/docs?id=//b');
  },
);

test('a page can refuse to close, and saves what is unsaved before its opener goes on', async () => {
  await show('/home');
  const closed = pushForResult('/settings');
  await expect.poll(address).toBe('/settings');
  mayLeave = false;
  await goBack();
  // The browser has already moved to the entry below while the draft stays open. This waits until
  // the stack has brought the history back in line with it.
  await historyInStep();
  expect(await navigate('/SignInScreen')).toBe(false);
  await expect.element(heading('Draft')).toBeVisible();
  mayLeave = true;
  await goBack();
  await closed;
  // The promise of the opener has settled only after the 20 milliseconds of closing work, and the
  // refused attempts have saved nothing.
  expect(saved).toEqual(['draft']);
  await expect.poll(address).toBe('/home');
});

test('"back" closes a menu inside a page first, and the next one the page', async () => {
  await show('/home');
  void pushForResult(() => <WithMenu />);
  const menu = page.getByRole('button', { name: 'Menu' });
  const toggle = async (isOpen: boolean) => {
    await userEvent.click(menu);
    await expect.element(menu).toHaveAttribute('aria-expanded', String(isOpen));
  };
  // The browser's button and the app's own `pop` must both stop at the menu.
  for (const back of [goBack, pop]) {
    await toggle(true);
    await back();
    await expect.element(menu).toHaveAttribute('aria-expanded', 'false');
  }
  // Here the menu is closed by its button, not by a step back. Its step in the history has to go
  // with it, or the next "back" would be used up without closing the page.
  await toggle(true);
  await toggle(false);
  await goBack();
  await expect.element(menu).not.toBeInTheDocument();
  await expect.element(heading('Home')).toBeVisible();
});

test('a page that opens while the browser is still going back stays open, however slow it is', async () => {
  await show('/home');
  push('/docs?id=1');
  await historyInStep();
  const back = holdStepBack();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await pop();
  // Five seconds pass on the faked clock while the step is still held, so a wait that gives up
  // after less than that would show here.
  await vi.advanceTimersByTimeAsync(5000);
  push('/docs?id=2');
  await vi.advanceTimersByTimeAsync(100);
  vi.useRealTimers();
  await back.arrive();
  await historyInStep();
  expect(address()).toBe('/docs?id=2');
  await goBack();
  await expect.poll(address).toBe('/home');
});

test('a stack that takes the place of another isn’t moved by the other’s last step back', async () => {
  await show('/home');
  push('/docs?id=1');
  void openSheet(() => <p>Languages</p>);
  await historyInStep();
  const back = holdStepBack();
  await pop();
  await back.isUnderWay();
  // The old stack is gone before its step arrives. The event then reaches the new one, which must
  // not take it as a wish to close the document.
  hide();
  hide = showInTest(table);
  await expect.element(heading('Document')).toBeVisible();
  await back.arrive();
  await historyInStep();
  await expect.element(heading('Document')).toBeVisible();
  expect(address()).toBe('/docs?id=1');
  await goBack();
  await expect.element(heading('Home')).toBeVisible();
});

test('a stack that takes the place of another goes on from where the other’s last step back has led', async () => {
  await show('/home');
  // The place of Home's entry in the browser's list. Ending at the same index in the last line
  // shows that no entry was left beneath it.
  const { index } = navigation.currentEntry!;
  push('/docs?id=1');
  void openSheet(() => <p>Log out?</p>);
  await historyInStep();
  const back = holdStepBack();
  await pop();
  await back.isUnderWay();
  hide();
  hide = showInTest({ ...table, entrance: '/SignInScreen' });
  await expect.element(heading('Sign in')).toBeVisible();
  await back.arrive();
  await navigate('/home');
  await historyInStep();
  expect(address()).toBe('/home');
  expect(navigation.currentEntry!.index).toBe(index);
});

test('where the browser has lost the entries below, the one it is at is written over', async () => {
  await show('/home');
  push('/docs');
  await historyInStep();
  const { length } = history;
  // An index of 0 makes it look as if nothing lay below, although Home's entry is really there.
  vi.spyOn(navigation, 'currentEntry', 'get').mockReturnValue({ index: 0 } as NavigationHistoryEntry);
  await pop();
  await expect.poll(address).toBe('/home');
  vi.restoreAllMocks();
  push('/trash');
  await historyInStep();
  // The document's entry has become Home's, so one more page gives n + 1. Had the browser really
  // gone back, the push would have replaced the entry ahead and the length would still be n.
  expect(history.length).toBe(length + 1);
});

test('navigate leaves everything', async () => {
  await show('/home');
  push('/docs?id=1');
  await navigate('/SignInScreen');
  // One id means that the page stands alone, with nothing left beneath it to go back to.
  await expect.poll(() => [address(), history.state.ids.length]).toEqual(['/SignInScreen', 1]);
  await expect.element(heading('Home')).not.toBeInTheDocument();
  await navigate('/home');
  await expect.element(heading('Home')).toBeVisible();
  await expect.element(heading('Sign in')).not.toBeInTheDocument();
});

test('a page opened from a link closes to home', async () => {
  await show('/docs?id=linked');
  await expect.element(heading('Document')).toBeVisible();
  // The link opened only the document, so Home has to be supplied beneath it. The second `pop`
  // finds nothing more to close and says so with false.
  expect(await pop()).toBe(true);
  await expect.element(heading('Home')).toBeVisible();
  await expect.poll(address).toBe('/home');
  expect(await pop()).toBe(false);
  await expect.element(heading('Home')).toBeVisible();
});

test('the focus returns to where it was', async () => {
  await show('/home');
  await userEvent.click(page.getByText('Home counted 0'));
  push('/docs');
  await expect.element(heading('Document')).toBeVisible();
  expect(document.activeElement?.textContent).toContain('Document');
  await pop();
  // The very button that was clicked has the focus again; its text has changed to 1 through that
  // click.
  await expect.element(page.getByText('Home counted 1')).toHaveFocus();
});

test('a page that opens has the focus and a name, which a screen reader says', async () => {
  await show('/home');
  void pushForResult(() => <NuvexAppBar titleText="Orders" />);
  await expect.element(heading('Orders')).toBeVisible();
  await expect.element(page.getByRole('group', { name: 'Orders' })).toHaveFocus();
});

test('after any sequence of steps the history, the address and the screen agree', async () => {
  await show('/home');
  const random = seeded();
  const below = (limit: number) => Math.floor(random() * limit);
  const stack = currentStack();
  // One of these is drawn at random each time. `pop` stands here twice to keep the pile from only
  // growing, and `goBack` is skipped at the first page, where it would leave the test.
  const steps: (() => unknown)[] = [
    () => push(`/docs?id=${below(100)}`),
    () => push(`/trash?id=${below(100)}`),
    () => void openSheet(() => <p>Sheet</p>),
    () => pop(),
    () => pop(),
    () => stack.selectTab(below(2) ? '/home' : '/favorite'),
    () => stack.path.length > 1 && goBack(),
    () => history.forward(),
  ];
  for (let count = 0; count < 120; count++) {
    await steps[below(steps.length)]!();
    // Now and then a person waits, and otherwise goes on while the last step is still under way.
    if (below(4) === 0) await new Promise((resolve) => setTimeout(resolve, below(60)));
  }
  await historyInStep();
  // Exactly one layer may be open to input, and the next check demands that it is the top one.
  await expect.poll(() => [...document.querySelectorAll('[data-layer]:not([inert])')].length).toBe(1);
  const top = document.querySelector('[data-layer]:not([inert])');
  expect(top?.getAttribute('data-layer')).toBe(stack.top?.id);
  // A sheet has no address of its own, so the last layer that has one counts: a sheet over
  // `/docs?id=7` leaves `/docs?id=7` in the address bar.
  const named = stack.path.findLast((layer) => layer.address !== undefined)?.address;
  expect(address()).toBe(named);
  const drawn = [...document.querySelectorAll('[data-layer]')].map((layer) =>
    layer.getAttribute('data-layer'),
  );
  await expect.poll(() => stack.path.every(({ id }) => drawn.includes(id))).toBe(true);
});

test('quick taps on "Back" lead through the pages, and the last one taps nothing on the first page', async () => {
  const slow = document.createElement('style');
  // Pages that close stay on the screen for the whole test, so the next tap comes while the last
  // page is still leaving.
  slow.textContent = '[data-phase="closing"] { animation-duration: 999s !important }';
  document.head.append(slow);
  onTestFinished(() => slow.remove());
  const tapped = vi.fn();
  hide();
  hide = showInTest(
    <button type="button" style={{ position: 'absolute', inset: 0 }} onClick={tapped}>
      Beneath
    </button>,
  );
  await expect.element(page.getByText('Beneath')).toBeVisible();
  for (const name of ['First', 'Second']) {
    void pushForResult(() => <NuvexAppBar titleText={name} />);
    await expect.element(heading(name)).toBeVisible();
    await atRest(document.body);
  }
  const place = centreOf(page.getByRole('button', { name: 'Back' }).element());
  const finger = pointerInTest('touch');
  for (const left of [2, 1]) {
    // Three layers become two, then one. The second tap is stamped 200 milliseconds after the
    // first press on the finger's own clock, however long the poll took.
    await finger.tap(place, left === 2 ? undefined : 200);
    await expect.poll(() => currentStack().path).toHaveLength(left);
  }
  // Only the first page is open now, and its button fills the window. This tap on the place of
  // "Back" must still not reach it, while the next one, 100 pixels further on, must.
  await finger.tap(place, 200);
  await finger.tap({ x: place.x + 100, y: place.y + 100 }, 200);
  await expect.poll(() => tapped.mock.calls).toHaveLength(1);
  // Tells which of the two taps was counted: the one on "Back" would have had an x close to
  // `place.x`.
  expect(tapped.mock.calls[0]![0].clientX).toBeGreaterThan(place.x + 50);
});

/** Pages that open stay halfway on their way in. */
function holdPagesHalfway(): void {
  const slow = document.createElement('style');
  // The negative delay starts the motion at 500 of 999 seconds, about halfway. At an even pace it
  // covers only a thousandth of the way in a second, so the page as good as stands still while a
  // test measures and taps.
  slow.textContent =
    '[data-phase="opening"] { animation-duration: 999s !important; animation-delay: -500s !important; animation-timing-function: linear !important }';
  document.head.append(slow);
  onTestFinished(() => slow.remove());
}

test.each([
  ['mouse', 'where it comes to rest'],
  ['mouse', 'where it is'],
  ['touch', 'where it comes to rest'],
  ['touch', 'where it is'],
] as const)('a %s presses a thing of a page that is still coming in %s', async (kind, where) => {
  holdPagesHalfway();
  await show('/home');
  const tapped = vi.fn();
  const style = {
    position: 'absolute',
    inset: '200px auto auto 0',
    inlineSize: 100,
    blockSize: 40,
  } as const;
  void pushForResult(() => (
    <button type="button" style={style} onClick={tapped}>
      Date
    </button>
  ));
  await expect.poll(() => currentStack().path).toHaveLength(2);
  await expect.element(page.getByRole('button', { name: 'Date' })).toBeInTheDocument();
  // The centre of the button once it has arrived: 100 wide from 0 gives 50, and 40 high from 200
  // gives 220.
  const rest = { x: 50, y: 220 };
  const moving = centreOf(page.getByRole('button', { name: 'Date' }).element());
  // At rest the button spans 0 to 100. With its centre beyond 150 the moving one begins beyond
  // 100, so the two places don't overlap and each case tests its own.
  expect(moving.x).toBeGreaterThan(rest.x + 100);
  await pointerInTest(kind).tap(where === 'where it is' ? moving : rest);
  await expect.poll(() => tapped.mock.calls).toHaveLength(1);
});

test('a press on a text that is still coming in presses no button that passes there', async () => {
  holdPagesHalfway();
  await show('/home');
  const ticked = vi.fn();
  const read = vi.fn();
  void pushForResult(() => (
    <article onClickCapture={read}>
      <button type="button" aria-label="Done" style={{ inlineSize: 44, blockSize: 44 }} onClick={ticked} />
      Water the plants
    </article>
  ));
  await expect.element(page.getByRole('button', { name: 'Done' })).toBeInTheDocument();
  // The finger goes to where the button is just passing. Once the page has arrived, that place
  // belongs to the article.
  await pointerInTest('touch').tap(centreOf(page.getByRole('button', { name: 'Done' }).element()));
  // The capturing handler also sees clicks on the button, so this only shows that the tap has been
  // delivered. The line below is what tells where it went.
  await expect.poll(() => read.mock.calls).toHaveLength(1);
  expect(ticked).not.toHaveBeenCalled();
});

test('the second half of a double tap, however slow, reaches neither what has opened nor what lies beneath', async () => {
  const taps: string[] = [];
  const button = (name: string, then: () => unknown) => (
    <button
      type="button"
      style={{ position: 'absolute', inset: 0 }}
      onClick={() => {
        taps.push(name);
        then();
      }}
    >
      {name}
    </button>
  );
  // Without a motion the new button lies under the finger at once, which is the hardest case for a
  // double tap.
  const ask = () => pushForResult(() => button('Delete for good', pop), { motion: 'none' });
  hide();
  hide = showInTest(button('Delete', ask));
  const place = { x: 100, y: 100 };
  const beside = { x: 115, y: 110 };
  const finger = pointerInTest('touch');
  await expect.element(page.getByText('Delete')).toBeVisible();
  await finger.tap(place);
  // Five taps in all, of which three may count. In both rounds the tap beside, 450 milliseconds
  // after the press that changed the page, must be lost, and the one 100 milliseconds later must
  // work.
  for (const name of ['Delete for good', 'Delete']) {
    await expect.element(page.getByRole('button', { name, exact: true })).toBeVisible();
    await finger.tap(beside, 450);
    await finger.tap(place, 100);
  }
  await expect.poll(() => taps).toEqual(['Delete', 'Delete for good', 'Delete']);
});

test('nothing more opens for somebody who writes elsewhere by the time it is loaded', async () => {
  hide();
  hide = showInTest(
    <>
      <button type="button">Menu</button>
      <input aria-label="Cell" />
    </>,
  );
  const menu = page.getByRole('button', { name: 'Menu' });
  await userEvent.click(menu);
  // Taken while the menu button has just been clicked, and asked again once the person has moved
  // on to the field, as code would after loading something.
  const isInReach = watchReach(menu.element());
  expect(isInReach()).toBe(true);
  await userEvent.click(page.getByLabelText('Cell'));
  expect(isInReach()).toBe(false);
});
