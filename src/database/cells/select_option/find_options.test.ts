import { create } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { SelectOptionPBSchema } from '~proto/type_option_pb.ts';
import { filterOptions } from './find_options.ts';

test.each([
  ['', ['Done', 'Undo', 'dog'], undefined],
  ['Do', ['Done', 'Undo', 'dog'], 'Do'],
  [' done ', ['Done'], undefined],
  ['  ', ['Done', 'Undo', 'dog'], undefined],
  [' New one ', [], 'New one'],
])('searching for "%s"', (search, names, newName) => {
  const options = ['Done', 'Undo', 'dog'].map((name) => create(SelectOptionPBSchema, { id: name, name }));
  const result = filterOptions(options, search);
  expect([result.found.map(({ name }) => name), result.newName]).toEqual([names, newName]);
});
