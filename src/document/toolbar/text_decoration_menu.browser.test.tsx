/*
 * Browser tests that mount the real menu on an editor with one paragraph, all five letters of
 * "words" selected, and read back the paragraph's align attribute after taps and a held touch.
 * Each test gets its own state and mount through the two module variables, and unmounting comes
 * before the element leaves the document.
 */
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { editorWith } from '~/editor/services/testing/check_edit.ts';
import { centreOf, pointerInTest } from '~/ui_kit/stack/pointer_in_test.ts';
import { MobileToolbarService } from './mobile_toolbar_service.ts';
import { TextDecorationMenu } from './text_decoration_menu.tsx';

let state: EditorState;
let close: () => void;
beforeEach(() => {
  state = editorWith([paragraph('words')], selectionIn([0], 0, 5));
  const place = document.body.appendChild(document.createElement('div'));
  place.style.cssText = 'position: fixed; inset: auto 0 0; block-size: 300px; --px: 1px';
  const root = createRoot(place);
  const service = new MobileToolbarService(state);
  flushSync(() => root.render(<TextDecorationMenu editorState={state} service={service} />));
  close = () => {
    root.unmount();
    place.remove();
  };
});
afterEach(() => close());

const buttons = (name: string) => page.getByRole('button', { name }).elements();
const alignment = () => state.getNodeAtPath([0])!.attributes.align;

test('a tap on the alignment takes the next one', async () => {
  const found: unknown[] = [];
  const mouse = pointerInTest('mouse');
  // The button carries the name of what its next tap does, so each name here can be found only
  // once the tap before it has been applied and drawn.
  for (const name of ['Align center', 'Align right', 'Align left']) {
    await mouse.tap(centreOf(buttons(name)[0]!));
    found.push(alignment());
  }
  expect(found).toEqual(['center', 'right', 'left']);
});

test('held, it offers all of them, and the finger slides to one and lets go', async () => {
  const finger = pointerInTest('touch');
  await finger.down(centreOf(buttons('Align center')[0]!));
  const popup = () => document.querySelector('[data-open="true"]');
  // At rest the menu has no button called "Align left", since the alignment button offers center.
  // The slide can aim at it only after the popup has opened.
  await expect.poll(popup).not.toBeNull();
  // In one go: nothing of the slide is drawn before the finger is up.
  const slid = finger.moveTo(centreOf(buttons('Align left')[0]!), 1);
  await finger.up();
  await slid;
  // Lifting the finger both picks the choice beneath it and closes the popup.
  expect([alignment(), popup()]).toEqual(['left', null]);
});
