/*
 * Checks how typed text is matched with the names of options: what a search finds, when it offers
 * a new name, and how a text is split into names. The options are made anew for each case, with no
 * state to set up or clear.
 */
import { create } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { FieldType } from '~proto/field_pb.ts';
import { SelectOptionPBSchema } from '~proto/type_option_pb.ts';
import { filterOptions, namesIn } from './find_options.ts';

/**
 * The id repeats the name, as the tests compare names alone.
 */
const optionsNamed = (...names: string[]) =>
  names.map((name) => create(SelectOptionPBSchema, { id: name, name }));

// "Do" is part of all three names but is none of them, so it is still offered.
test.each([
  ['', ['Done', 'Undo', 'dog'], undefined],
  ['Do', ['Done', 'Undo', 'dog'], 'Do'],
  [' done ', ['Done'], undefined],
  ['  ', ['Done', 'Undo', 'dog'], undefined],
  [' New one ', [], 'New one'],
])('searching for "%s"', (search, names, newName) => {
  const result = filterOptions(optionsNamed('Done', 'Undo', 'dog'), search);
  expect([result.found.map(({ name }) => name), result.newName]).toEqual([names, newName]);
});

// An accent left out is forgiven, but one that was typed counts: "Papá" finds Papa and is offered
// as new.
test.each([
  ['cafe', ['Café', 'Café noir'], undefined],
  ['noir cafe', ['Café noir'], 'noir cafe'],
  ['Papá', ['Papa'], 'Papá'],
  ['papa', ['Papa'], undefined],
])('"%s" offers no new name that differs only by an accent left out', (search, names, newName) => {
  const result = filterOptions(optionsNamed('Café', 'Café noir', 'Papa'), search);
  expect([result.found.map(({ name }) => name), result.newName]).toEqual([names, newName]);
});

// "Lovelace, Ada" makes two parts the most that are tried together. "Done, Lovelace" is no option,
// so Done stands alone; the next two parts are one, and Undo is left. In a field for a single
// choice, one unknown name makes the whole text the name.
test.each([
  [FieldType.SingleSelect, 'May 1, 2031', ['May 1, 2031']],
  [FieldType.SingleSelect, 'done, New', ['done, New']],
  [FieldType.SingleSelect, 'Done, Undo', ['Done', 'Undo']],
  [FieldType.MultiSelect, 'New, Done, ,New', ['New', 'Done']],
  [FieldType.MultiSelect, 'Done, Lovelace, Ada, Undo', ['Done', 'Lovelace, Ada', 'Undo']],
  [FieldType.MultiSelect, ' , ', []],
  [FieldType.MultiSelect, 'New\r\nDone\nUndo\n', ['New', 'Done', 'Undo']],
])('in a field of type %s "%s" names %j', (fieldType, text, names) => {
  expect(namesIn(text, { fieldType }, optionsNamed('Done', 'Undo', 'Lovelace, Ada'))).toEqual(names);
});
