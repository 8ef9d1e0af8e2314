/*
 * Opens the rename sheet and the link sheet over a plain page and checks which values reach their
 * callbacks. Each test calls `show` first, which puts up the page and keeps the function that
 * takes it away again for `afterEach`. The callbacks are mocks, so an expected list of calls also
 * proves that nothing was reported twice or by mistake.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { openSheet } from '../sheet/open_sheet.tsx';
import { showInTest } from '../stack/show_in_test.tsx';
import { LinkEditSheet } from './link_edit_sheet.tsx';
import { RenameSheetEditor } from './rename_sheet_editor.tsx';

const old = { name: 'Old name', stored: 'Old name', place: { kind: 'pageName', viewId: 'plan' } } as const;

let hide = () => {};
// The arrow function looks up `hide` when a test has ended; passing `hide` itself would register
// the empty function for good.
afterEach(() => hide());

async function show() {
  hide = showInTest(<p>Beneath</p>);
  await expect.element(page.getByText('Beneath')).toBeVisible();
}

test('typing replaces the old name; enter and the button both give the new one', async () => {
  const renamed = vi.fn();
  await show();
  // The callback does not close the sheet, so after Enter it is still open for the button, and two
  // calls are expected.
  void openSheet(() => <RenameSheetEditor {...old} onRename={renamed} />);
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  await userEvent.keyboard('New{Enter}');
  await userEvent.click(page.getByRole('button', { name: 'Save' }));
  expect(renamed.mock.calls).toEqual([['New'], ['New']]);
});

test('a new name is kept by whoever taps beside the sheet, but not an empty one, nor after Escape or "Close"', async () => {
  const renamed = vi.fn();
  await show();
  const tapBeside = () => userEvent.click(document.body, { position: { x: 20, y: 20 } });
  const leaveByKey = () => userEvent.keyboard('{Escape}');
  const giveUp = () => userEvent.click(page.getByRole('button', { name: 'Close' }).last());
  for (const [typed, leave] of [
    ['New', tapBeside],
    ['{Delete}', tapBeside],
    ['Other', leaveByKey],
    ['Another', giveUp],
  ] as const) {
    // This callback closes the sheet itself, because the sheet leaves that to its opener when a
    // name is given.
    void openSheet((close) => (
      <RenameSheetEditor
        {...old}
        onRename={(name) => {
          renamed(name);
          close();
        }}
      />
    ));
    // Key presses go to whatever has the focus, so typing has to wait for the field.
    await expect.element(page.getByRole('textbox')).toHaveFocus();
    await userEvent.keyboard(typed);
    await leave();
    // The old sheet must be gone before the next round looks for a textbox.
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  }
  expect(renamed.mock.calls).toEqual([['New']]);
});

test('a link is given back as edited, and each field is cleared alone', async () => {
  const edited = vi.fn();
  await show();
  void openSheet(() => <LinkEditSheet text="Ada" href="https://ada.example" onEdit={edited} />);
  await userEvent.click(page.getByRole('button', { name: 'Clear' }).first());
  await userEvent.fill(page.getByRole('textbox', { name: 'Link text' }), 'Ben');
  await userEvent.keyboard('{Enter}');
  await userEvent.click(page.getByRole('button', { name: 'Done' }));
  const link = ['Ben', 'https://ada.example'];
  expect(edited.mock.calls).toEqual([link, link]);
  await userEvent.click(page.getByRole('button', { name: 'Close' }));
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // Closing the link sheet reports nothing, so the count stays at the two from Enter and "Done".
  expect(edited).toHaveBeenCalledTimes(2);
});
