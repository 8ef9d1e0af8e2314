/*
 * Checks in a browser how preferences are stored, links opened and the soft keyboard measured. The
 * preferences go to the page's real localStorage, the link tests click a button while window.open
 * is replaced, and the keyboard tests change a viewport of their own and send its events. The
 * keyboard's state lives in its module, so the second keyboard test starts from what the first one
 * leaves.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { KeyValueStorage } from './key_value_storage.ts';
import { openLink } from './links.ts';
import { softKeyboard, watchSoftKeyboard } from './soft_keyboard.ts';

afterEach(() => vi.restoreAllMocks());

test('preferences outlive the page, and clearing them leaves what others keep in the same place', async () => {
  localStorage.setItem('foreign', 'stays');
  const storage = new KeyValueStorage();
  await storage.set('kCloudType', '0');
  // A second object stands for the page after a reload: it has to find the value in storage.
  const next = new KeyValueStorage();
  expect([await next.get('kCloudType'), await next.get('foreign')]).toEqual(['0', undefined]);
  await next.set('kOther', '1');
  await next.clear('kCloud');
  expect([await next.get('kCloudType'), await next.get('kOther')]).toEqual([undefined, '1']);
  await next.clear();
  expect(await next.get('kOther')).toBeUndefined();
  expect(localStorage.getItem('foreign')).toBe('stays');
});

describe('openLink', () => {
  /** Taps a button that opens the address; what the app reports, and what the browser was asked to open. */
  async function tapToOpen(address: string) {
    // With "noreferrer" a browser returns null even when the page opens, so null must still count
    // as opened.
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    const button = document.createElement('button');
    let opened: boolean | undefined;
    button.onclick = () => {
      opened = openLink(address);
    };
    document.body.append(button);
    await userEvent.click(button);
    button.remove();
    return { opened, calls: open.mock.calls };
  }

  test('a web page opens without a hold on the app, and without its address', async () => {
    expect(await tapToOpen('a.org')).toEqual({
      opened: true,
      calls: [['http://a.org/', '_blank', 'noreferrer']],
    });
  });

  test('what is not allowed opens nothing and says so', async () => {
    expect(await tapToOpen('javascript:alert(1)')).toEqual({ opened: false, calls: [] });
  });
});

describe('the soft keyboard', () => {
  // Watching starts once and puts its listeners on the viewport found then, so both tests must
  // share this object.
  const viewport = Object.assign(new EventTarget(), { height: innerHeight, scale: 1, offsetTop: 0 });
  beforeEach(() => {
    vi.spyOn(window, 'visualViewport', 'get').mockReturnValue(viewport as unknown as VisualViewport);
  });

  test('covers less of a page that has been moved up beside it', () => {
    const covered: number[] = [];
    const stop = watchSoftKeyboard((keyboard) => covered.push(keyboard.covered));
    const move = (offsetTop: number) => {
      Object.assign(viewport, { offsetTop });
      viewport.dispatchEvent(new Event('scroll'));
    };
    Object.assign(viewport, { height: innerHeight - 300 });
    viewport.dispatchEvent(new Event('resize'));
    // With 300 hidden, an offset of 120 leaves 180 covered and 300 leaves 0. 310 is capped at 300,
    // which changes nothing, so no call follows.
    for (const offsetTop of [120, 300, 310, 0]) move(offsetTop);
    expect(covered).toEqual([300, 180, 0, 300]);
    expect(softKeyboard().height).toBe(300);
    // Without this the next test would start at 300, and its first resize would report no change.
    Object.assign(viewport, { height: innerHeight });
    viewport.dispatchEvent(new Event('resize'));
    stop();
  });

  test('is what covers the page, not a zoomed page or a browser bar', () => {
    const heights: number[] = [];
    const stop = watchSoftKeyboard(({ height }) => heights.push(height));
    const resize = (height: number, scale = 1) => {
      Object.assign(viewport, { height, scale });
      viewport.dispatchEvent(new Event('resize'));
    };
    resize(innerHeight - 300);
    // Half the height at twice the scale still leaves 300 missing, so nobody is called. The 40
    // missing next is under the least height of 100 and counts as 0.
    resize((innerHeight - 300) / 2, 2);
    resize(innerHeight - 40);
    resize(innerHeight / 2, 2);
    expect(heights).toEqual([300, 0]);
    stop();
    // The listener is gone, but the module goes on measuring.
    resize(innerHeight - 250);
    expect(heights).toEqual([300, 0]);
    expect(softKeyboard()).toEqual({ height: 250, covered: 250, movedUp: 0 });
  });
});
