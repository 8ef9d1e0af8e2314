/*
 * Checks the name field in a real browser: what an empty name turns into, and that its whole row
 * takes a press.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { PropertyNameField } from './property_name_field.tsx';

let hide = () => {};
afterEach(() => hide());

test('a field whose name is left empty is called like its type', async () => {
  const rename = vi.fn();
  // With a place the name counts as stored, and only then is an empty one replaced.
  const place = { viewId: 'grid', fieldId: 'price' };
  hide = showInTest(
    <PropertyNameField type={FieldType.Number} name="Price" place={place} onChanged={rename} />,
  );
  await page.getByRole('textbox').fill('  ');
  await userEvent.keyboard('{Enter}');
  // The spaces are trimmed to nothing first, and then the type's name steps in.
  await expect.poll(() => rename.mock.lastCall).toEqual(['Numbers']);
});

test('a press at the edge of its row is one on the name, too', async () => {
  hide = showInTest(
    <PropertyNameField type={FieldType.Number} name="Price" place={undefined} onChanged={() => {}} />,
  );
  const name = page.getByRole('textbox');
  await expect.element(name).toBeVisible();
  const row = name.element().parentElement!;
  // Presses three pixels from the right edge and six from the top.
  await userEvent.click(row, { position: { x: row.clientWidth - 3, y: 6 } });
  await expect.element(name).toHaveFocus();
});
