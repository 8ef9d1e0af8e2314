/*
 * Holds the list of block types against the map of what draws them.
 */
import { expect, test } from 'vitest';
import { blockComponentBuilderMap } from './block_component_builder_map.ts';
import { blockTypes } from './block_types.ts';

test('each kind of block has something that draws it', () => {
  // The map may hold more keys, such as the one for errors.
  expect(Object.keys(blockComponentBuilderMap)).toEqual(
    expect.arrayContaining(blockTypes.map(({ type }) => type)),
  );
});
