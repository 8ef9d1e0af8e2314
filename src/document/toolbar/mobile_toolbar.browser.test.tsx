import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { MobileToolbar } from './mobile_toolbar.tsx';

test('Escape closes an open menu, and the writing goes on', async () => {
  const state = new EditorState(
    documentFromJson({ document: { type: 'page', children: [paragraph('abc')] } }),
  );
  state.selection = caretAt([0], 1);
  const hide = showInTest(<MobileToolbar editorState={state} />);
  const style = page.getByRole('button', { name: 'Text style' });
  await userEvent.click(style);
  await expect.element(style).toHaveAttribute('aria-expanded', 'true');
  await userEvent.keyboard('{Escape}');
  await expect.element(style).toHaveAttribute('aria-expanded', 'false');
  expect(state.selection).toEqual(caretAt([0], 1));
  hide();
});
