/*
 * Covers the fallback of avatarEmoji, its decoding of one or several code points, and an emoji
 * kept as it is.
 */
import { expect, test } from 'vitest';
import { avatarEmoji } from './user_avatar.tsx';

test.each([
  ['', '🐻'],
  ['1F984', '🦄'],
  ['1F9DD-200D-2642-FE0F', '🧝‍♂️'],
  ['🇨🇭', '🇨🇭'],
])('the picture "%s" shows %s', (icon, emoji) => {
  expect(avatarEmoji(icon)).toBe(emoji);
});
