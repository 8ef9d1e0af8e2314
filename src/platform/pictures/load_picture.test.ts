import { expect, test } from 'vitest';
import { typedPictureAddress } from './load_picture.ts';

test.each([
  ['example.com/a.png', 'https://example.com/a.png'],
  [' http://example.com/a b.png ', 'http://example.com/a%20b.png'],
  ['example.com:8000/a.png', 'https://example.com:8000/a.png'],
  ['localhost:8000/a.png', undefined],
  ['abc', undefined],
  ['', undefined],
  ['mailto:a@example.com', undefined],
  ['tel:123', undefined],
  ['javascript:alert(1)', undefined],
  ['file:///etc/passwd', undefined],
  [`example.com/${'a'.repeat(2083)}`, undefined],
])('typed for a picture, %s leads to %s', (typed, address) => {
  expect(typedPictureAddress(typed)).toBe(address);
});
