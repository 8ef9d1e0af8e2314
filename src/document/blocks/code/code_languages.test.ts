/*
 * Checks that short names and other spellings lead to the listed language, while unlisted ones
 * stay unchanged.
 */
import { expect, test } from 'vitest';
import { listedLanguage } from './code_languages.ts';

test.each([
  ['js', 'javascript'],
  ['JavaScript', 'javascript'],
  ['csharp', 'cs'],
  ['LaTeX', 'LaTeX'],
])('code that is said to be "%s" shows as "%s"', (stored, listed) => {
  expect(listedLanguage(stored)).toBe(listed);
});
