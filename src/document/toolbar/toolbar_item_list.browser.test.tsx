/*
 * Runs the scrolling button row in a real browser and steps through its waiting time by hand. It
 * covers the two sides of one rule: a range brings the end of the row into view, except while the
 * toolbar itself is being used.
 */
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { documentFromJson } from '~/editor/core/document.ts';
import { createTransaction, EditorState } from '~/editor/core/editor_state.ts';
import { caretAt, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { MobileToolbarService } from './mobile_toolbar_service.ts';
import { ToolbarItemList } from './toolbar_item_list.tsx';

test('the toolbar shows the buttons for a range at its end, but stays still while somebody taps undo', async () => {
  // Only these two are faked, as the row waits with them. Other clocks keep running for the
  // browser and the test tools.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const state = new EditorState(
    documentFromJson({ document: { type: 'page', children: [paragraph('abc')] } }),
  );
  state.selection = selectionIn([0], 0, 3);
  // Undo is disabled while its stack is empty, so something must have been typed before it can be
  // tapped.
  const typed = createTransaction(state);
  typed.replaceText(state.getNodeAtPath([0])!, 0, 3, 'x');
  state.apply(typed);
  const place = document.body.appendChild(document.createElement('div'));
  // Narrower than the buttons together, otherwise there would be nothing to scroll.
  place.style.inlineSize = '250px';
  const root = createRoot(place);
  const service = new MobileToolbarService(state);
  flushSync(() => root.render(<ToolbarItemList state={state} service={service} openItem={null} />));
  const left = () => page.getByRole('button', { name: 'Undo' }).element().parentElement!.scrollLeft;
  await vi.advanceTimersByTimeAsync(250);

  // Undo brings back the range from 0 to 3, which would normally scroll to the end. The press
  // inside the toolbar holds that back, hence the expected 0.
  await userEvent.click(page.getByRole('button', { name: 'Undo' }));
  await vi.advanceTimersByTimeAsync(250);
  expect([state.selection, left()]).toEqual([selectionIn([0], 0, 3), 0]);

  // A key outside the toolbar counts as going on in the text and lets the row scroll again.
  await userEvent.keyboard('{Shift}');
  // Passing through a caret makes the range that follows a change of kind; a repeated kind doesn't
  // scroll.
  state.selection = caretAt([0]);
  await vi.advanceTimersByTimeAsync(250);
  state.selection = selectionIn([0], 0, 2);
  await vi.advanceTimersByTimeAsync(250);
  expect(left()).toBeGreaterThan(0);
  root.unmount();
  place.remove();
  vi.useRealTimers();
});
