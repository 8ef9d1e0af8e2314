import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { PropertyNameField } from './property_name_field.tsx';

let hide = () => {};
afterEach(() => hide());

test('a field whose name is left empty is called like its type', async () => {
  const rename = vi.fn();
  const place = { viewId: 'grid', fieldId: 'price' };
  hide = showInTest(
    <PropertyNameField type={FieldType.Number} name="Price" place={place} onChanged={rename} />,
  );
  await page.getByRole('textbox').fill('  ');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => rename.mock.lastCall).toEqual(['Numbers']);
});
