/*
 * Drives a `MobileToolbarService` without drawing anything. The soft keyboard is played by a
 * mocked `visualViewport`, and the editor's keyboard service by a stub that writes each request
 * into `asked`. Every test starts with the service attached and a keyboard 300 pixels high.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import type { ScrollService } from '~/editor/services/scroll/scroll_service.ts';
import type { MobileToolbarItem } from './mobile_toolbar_item.ts';
import { MobileToolbarService } from './mobile_toolbar_service.ts';

/** The soft keyboard comes up, or goes with 0. */
function showKeyboard(height: number): void {
  // What the keyboard leaves is the visible height: in a window of 800 pixels, 300 for the
  // keyboard gives 500.
  vi.spyOn(window.visualViewport!, 'height', 'get').mockReturnValue(window.innerHeight - height);
  // The mocked getter tells nobody that it has changed; the event does.
  window.visualViewport!.dispatchEvent(new Event('resize'));
}

const asked: string[] = [];
const menu: MobileToolbarItem = { icon: '16x/delete', label: () => 'Menu', menu: () => null };
let state: EditorState;
let service: MobileToolbarService;
let stop: () => void;
beforeEach(() => {
  state = new EditorState(documentFromJson({ document: { type: 'page', children: [paragraph('')] } }));
  state.services.put(EditorServiceKeys.keyboardService, {
    focus: () => asked.push('show'),
    closeKeyboard: () => asked.push('hide'),
    isLent: false,
    keepFocus: () => () => {},
  });
  service = new MobileToolbarService(state);
  stop = service.attach();
  // Comes after `attach`, so that the service hears of it and remembers 300 as the keyboard's
  // height.
  showKeyboard(300);
});
afterEach(() => {
  // Stops first: a service still attached would take the 0 that follows for the person putting the
  // keyboard away, and end the writing.
  stop();
  showKeyboard(0);
  vi.restoreAllMocks();
});

test('a keyboard that is still on its way up never covers a menu that opens meanwhile', () => {
  service.toggleMenu(menu);
  showKeyboard(0);
  service.closeItemMenu();
  // `splice(0)` also empties the list, so that the next check sees only what the second opening
  // asks for.
  expect(asked.splice(0)).toEqual(['hide', 'show']);
  service.toggleMenu(menu);
  // The keyboard's height is 0 here, yet it has been called back and may still come, so it is told
  // to hide once more.
  expect(asked).toEqual(['hide']);
  expect(service.place.state).toEqual({ openItem: menu, height: 300 });
});

test('where the page is moved up beside the keyboard, the toolbar follows and the text stays', () => {
  const revealSelection = vi.fn();
  state.services.put(EditorServiceKeys.scrollService, { revealSelection } as unknown as ScrollService);
  vi.spyOn(window.visualViewport!, 'offsetTop', 'get').mockReturnValue(120);
  window.visualViewport!.dispatchEvent(new Event('scroll'));
  // 300 pixels of keyboard less the 120 that the page has moved up leave 180 to keep free.
  expect(service.place.state).toEqual({ openItem: null, height: 180 });
  expect(revealSelection).not.toHaveBeenCalled();
});
