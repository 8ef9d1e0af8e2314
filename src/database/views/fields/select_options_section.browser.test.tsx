/*
 * Tries the section for select options in its two settings: a field still to be made, whose values
 * live in the state of a component, and a stored one in a database in memory. The first test is
 * about adding options, the second about a name and a colour that change at nearly the same time.
 */
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useStore } from '~/base/react.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { FieldInfo } from '../../core/fields/field_info.ts';
import { type FieldOptionValues, withChange } from '../../core/fields/field_option_values.ts';
import { DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { SelectOptionsSection } from './select_options_section.tsx';
import { useFieldChanges } from './use_field_changes.ts';

let hide = () => {};
afterEach(() => hide());

/**
 * Set on each render of NewField, so that a test can read the values as they are after typing.
 */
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
  // The second click finds an option without a name and puts a fresh one in its place, so two
  // rounds leave two options and not four.
  for (const name of ['Food', 'Rent']) {
    await add.click();
    await add.click();
    await userEvent.keyboard(name);
  }
  expect(made.selectOption?.map(({ name }) => name)).toEqual(['Food', 'Rent']);
});

const isStatus = ({ field }: FieldInfo) => field.fieldType === FieldType.SingleSelect;
/**
 * Reads the field from the store, so a saved change comes back to the section as it does in the
 * app.
 */
function StoredField({ grid }: { grid: DatabaseController }) {
  const { field } = useStore(grid, ({ fields }) => fields.find(isStatus)!);
  const place = { viewId: grid.viewId, fieldId: field.id };
  const [values, onChanged] = useFieldChanges(place, field);
  return <SelectOptionsSection values={values} place={place} onChanged={onChanged} />;
}

test('a name that was being typed when the colours opened stays when one is chosen', async () => {
  const { grid } = await DatabaseInMemory.start();
  hide = showInTest(<StoredField grid={grid} />);
  await page.getByRole('textbox', { name: 'To do' }).click();
  // Looked up before typing, since the label ends with the option's name and would no longer match
  // once that is "To do!".
  const colors = page.getByRole('button', { name: /To do$/ }).element() as HTMLElement;
  // On some phones a tap leaves the focus where it is.
  document.execCommand('insertText', false, '!');
  // A click from script doesn't move the focus, so the name is still being typed when the colours
  // open.
  colors.click();
  await page.getByRole('radio').nth(5).click();
  const option = () => {
    const { field } = grid.state.fields.find(isStatus)!;
    const { name, color } = readTypeOption(field, FieldType.SingleSelect)!.options[0]!;
    return [name, color];
  };
  // Both must arrive: a colour sent with an older copy of the option would bring back "To do".
  await expect.poll(option).toEqual(['To do!', SelectOptionColorPB.Lime]);
});
