import fc from 'fast-check';
import { expect, test } from 'vitest';
import { plainCoversOf } from './plain_covers.ts';

const pages = fc.uniqueArray(fc.string({ minLength: 1, maxLength: 12 }), { minLength: 2, maxLength: 20 });

test('two neighbours share neither colour nor drawing, and a page that comes to the front changes none', () => {
  fc.assert(
    fc.property(pages, (viewIds) => {
      const covers = plainCoversOf(viewIds);
      for (const [index, { color, drawing }] of covers.slice(1).entries()) {
        expect(color).not.toBe(covers[index]!.color);
        expect(drawing).not.toBe(covers[index]!.drawing);
      }
      expect(plainCoversOf(viewIds.slice(1))).toEqual(covers.slice(1));
    }),
  );
});

test('every colour and every drawing is used', () => {
  const covers = plainCoversOf(Array.from({ length: 50 }, (_, index) => `page ${index}`));
  expect(new Set(covers.map(({ color }) => color)).size).toBe(5);
  expect(new Set(covers.map(({ drawing }) => drawing)).size).toBe(3);
});
