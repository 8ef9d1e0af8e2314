/*
 * Renders the phone's toolbar in a real browser and works it with keys and touches. Two of the
 * tests mount the toolbar alone or above plain buttons, while the second puts an `EditorWidget`
 * beside it, because keys can only lead in from a text that has the focus. What they share is the
 * `EditorState`: its selection decides whether the toolbar is there at all, so each test also
 * checks what is left of the selection or of the toolbar. Each test takes its own page down with
 * `hide`.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import { caretAt, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { EditorWidget } from '~/editor/services/view/editor_widget.tsx';
import { centreOf, pointerInTest } from '~/ui_kit/stack/pointer_in_test.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { blockComponentBuilderMap } from '../blocks/block_component_builder_map.ts';
import { MobileToolbar } from './mobile_toolbar.tsx';
import { enterToolbarCommand } from './walk_toolbar.ts';

test('Escape closes an open menu, and the writing goes on', async () => {
  const state = new EditorState(
    documentFromJson({ document: { type: 'page', children: [paragraph('abc')] } }),
  );
  // The toolbar is drawn only while something is selected, so without this caret there would be no
  // button to find.
  state.selection = caretAt([0], 1);
  const hide = showInTest(<MobileToolbar editorState={state} />);
  const style = page.getByRole('button', { name: 'Text style' });
  await userEvent.click(style);
  await expect.element(style).toHaveAttribute('aria-expanded', 'true');
  await userEvent.keyboard('{Escape}');
  await expect.element(style).toHaveAttribute('aria-expanded', 'false');
  // Escape may close the menu but must not end the writing, which would set the selection to null.
  expect(state.selection).toEqual(caretAt([0], 1));
  hide();
});

test('keys lead into the toolbar, along its buttons and its menu, and back to what was selected', async () => {
  const state = new EditorState(
    documentFromJson({ document: { type: 'page', children: [paragraph('abc')] } }),
  );
  const hide = showInTest(
    <>
      <EditorWidget
        editorState={state}
        name="Plan"
        blockComponentBuilders={blockComponentBuilderMap}
        commandShortcuts={[enterToolbarCommand]}
        autoFocus
        focusedSelection={selectionIn([0], 1, 3)}
      />
      <MobileToolbar editorState={state} />
    </>,
  );
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const text = page.getByRole('textbox', { name: 'Text' });
  await expect.element(text).toHaveFocus();
  await userEvent.keyboard('{Alt>}{F10}{/Alt}');
  // Nothing has been done yet that could be undone.
  await expect.element(button('Add')).toHaveFocus();
  // From Add, two steps and Enter work the third button, then the keys wander off. Home has to
  // lead back to Add from wherever they are, so that the three steps further down are counted from
  // a known button.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{Enter}{ArrowDown}{End}{ArrowLeft}{Home}');
  await expect.element(button('Add')).toHaveFocus();
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}{Enter}');
  await expect.element(button('Bold').first()).toHaveAttribute('aria-pressed', 'true');
  await userEvent.keyboard('{Escape}');
  await expect.element(text).toHaveFocus();
  // The focus has been in the toolbar meanwhile, and the letters from 1 to 3 must still be the
  // selected ones.
  expect(state.selection).toEqual(selectionIn([0], 1, 3));

  // The last button ends the writing, and the keys scroll the page again.
  await userEvent.keyboard('{Alt>}{F10}{/Alt}{End}{Enter}');
  // Ending the writing sets the selection to null, and `MobileToolbar` then draws `RoomForSheet`,
  // which has no toolbar role.
  await expect.element(page.getByRole('toolbar')).not.toBeInTheDocument();
  const scrolls = new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true, cancelable: true });
  // `dispatchEvent` returns false when a listener has prevented a cancelable event. True shows
  // that nothing still claims the arrow keys.
  expect(document.body.dispatchEvent(scrolls)).toBe(true);
  hide();
});

test('a hasty second tap on the button that ends the writing reaches nothing beneath', async () => {
  const state = new EditorState(
    documentFromJson({ document: { type: 'page', children: [paragraph('abc')] } }),
  );
  state.selection = caretAt([0], 1);
  const pressed = vi.fn();
  const hide = showInTest(
    <>
      <MobileToolbar editorState={state} />
      {['Beneath', 'Beside'].map((name) => (
        <button
          key={name}
          type="button"
          style={{ blockSize: 120, inlineSize: '100%' }}
          onClick={() => pressed(name)}
        >
          {name}
        </button>
      ))}
    </>,
  );
  const finger = pointerInTest('touch');
  const button = page.getByRole('toolbar').getByRole('button').last();
  await expect.element(button).toBeVisible();
  // Measured before the tap, since the button leaves the page together with the toolbar.
  const place = centreOf(button.element());
  await finger.tap(place);
  await expect.element(page.getByRole('toolbar')).not.toBeInTheDocument();
  // Makes sure that the second tap really has something under it; otherwise the test could pass
  // without proving anything.
  expect(document.elementFromPoint(place.x, place.y)!.textContent).toBe('Beneath');
  await finger.tap(place, 200);
  await finger.tap(centreOf(page.getByRole('button', { name: 'Beside' }).element()));
  // Only Beside may be in the list. That it is there shows that the page takes taps again after
  // the hasty one was swallowed.
  await expect.poll(() => pressed.mock.calls).toEqual([['Beside']]);
  hide();
});
