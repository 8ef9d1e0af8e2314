import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { type FieldOptionValues, withChange } from '../../core/fields/field_option_values.ts';
import { SelectOptionsSection } from './select_options_section.tsx';

let hide = () => {};
afterEach(() => hide());

let made: FieldOptionValues;
function NewField() {
  const [values, setValues] = useState<FieldOptionValues>({ type: FieldType.SingleSelect, name: 'Kind' });
  made = values;
  return (
    <SelectOptionsSection
      values={values}
      place={undefined}
      onChanged={(change) => setValues((before) => withChange(before, change))}
    />
  );
}

test('one writes in a new option however often it was asked for', async () => {
  hide = showInTest(<NewField />);
  const add = page.getByRole('button', { name: 'Add option' });
  for (const name of ['Food', 'Rent']) {
    await add.click();
    await add.click();
    await userEvent.keyboard(name);
  }
  expect(made.selectOption?.map(({ name }) => name)).toEqual(['Food', 'Rent']);
});
