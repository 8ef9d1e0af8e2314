import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import type { MobileToolbarItem } from './mobile_toolbar_item.ts';
import { MobileToolbarService } from './mobile_toolbar_service.ts';

/** The soft keyboard comes up, or goes with 0. */
function showKeyboard(height: number): void {
  vi.spyOn(window.visualViewport!, 'height', 'get').mockReturnValue(window.innerHeight - height);
  window.visualViewport!.dispatchEvent(new Event('resize'));
}

const asked: string[] = [];
const menu: MobileToolbarItem = { icon: '16x/delete', label: () => 'Menu', menu: () => null };
let service: MobileToolbarService;
let stop: () => void;
beforeEach(() => {
  const state = new EditorState(documentFromJson({ document: { type: 'page', children: [paragraph('')] } }));
  state.services.put(EditorServiceKeys.keyboardService, {
    focus: () => asked.push('show'),
    closeKeyboard: () => asked.push('hide'),
    keepFocus: () => () => {},
  });
  service = new MobileToolbarService(state);
  stop = service.attach();
  showKeyboard(300);
});
afterEach(() => {
  stop();
  showKeyboard(0);
  vi.restoreAllMocks();
});

test('a keyboard that is still on its way up never covers a menu that opens meanwhile', () => {
  service.toggleMenu(menu);
  showKeyboard(0);
  service.closeItemMenu();
  expect(asked.splice(0)).toEqual(['hide', 'show']);
  service.toggleMenu(menu);
  expect(asked).toEqual(['hide']);
  expect(service.place.value).toEqual({ openItem: menu, height: 300 });
});
