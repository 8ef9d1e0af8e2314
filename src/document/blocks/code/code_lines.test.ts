/*
 * Checks how lines of code keep their letters, colours and ids through edits, and what the
 * highlighter tells of a text. The tests of lines go the same way as the hook that draws them:
 * editedLines takes the new text, highlightCode finds its runs, and coloredLines lays these over
 * the lines. All three are called directly, with no worker and no timer between them.
 */
import { describe, expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { coloredLines, editedLines } from './code_lines.ts';
import { highlightCode } from './highlight_code.ts';

const colored = (text: string) => coloredLines(editedLines([], text), highlightCode(text, 'python'));
const lettersOf = (lines: ReturnType<typeof colored>) =>
  lines.map(({ runs }) => runs.map(({ text }) => text).join('')).join('');

describe('the lines of code', () => {
  test('keep their colours while they are edited, and new letters look like those before them', () => {
    const before = colored('x = "ab"\nfor a in b:\n');
    const after = editedLines(before, 'x = "a!b"\nfor a in b:\n');
    // Six letters are the same at the beginning and three at the end, so "!" falls inside the run
    // of the string and takes its scope.
    expect(after[0]!.runs).toContainEqual({ text: '"a!b"', scopes: 'string' });
    expect(after[0]!.id).toBe(before[0]!.id);
    expect(after[1]).toBe(before[1]);
  });

  test('stay the same when others come or go before them', () => {
    const before = colored('a = 1\nb = 2\nc = 3');
    const after = editedLines(before, 'a = 1\n\nb = 2\nc = 3');
    expect([after[0], ...after.slice(2)]).toEqual(before);
    // Found from the end of the text: the two lines and the break before it are dropped around it.
    expect(editedLines(after, 'c = 3')[0]).toBe(before[2]);
  });

  test('hold each letter of the text, whatever is done to it', () => {
    // Quotes and hashes open strings and comments, so a single letter can change the scopes of
    // what follows.
    const text = fc.stringMatching(/^[ab"#\n]{0,12}$/);
    fc.assert(
      fc.property(text, fc.array(text), (first, others) => {
        let lines = colored(first);
        for (const other of others) {
          lines = editedLines(lines, other);
          expect(lettersOf(lines)).toBe(other);
          expect(new Set(lines.map(({ id }) => id)).size).toBe(lines.length);
          lines = coloredLines(lines, highlightCode(other, 'python'));
          expect(lettersOf(lines)).toBe(other);
        }
      }),
    );
  });
});

describe('a language', () => {
  const scopes = (text: string, language: string | null) =>
    highlightCode(text, language).map((run) => run.scopes);

  test('tells what is what, from the outside to the inside', () => {
    expect(highlightCode('f"a{1}"', 'python')).toContainEqual({ text: '1', scopes: 'string subst number' });
  });

  test('is found out where none is chosen', () => {
    expect(scopes('SELECT name FROM pages WHERE id = 1 ORDER BY name;', null)).toContain('keyword');
  });

  test('that nobody knows leaves plain text', () => {
    expect(highlightCode('for <b>x</b>', 'klingon')).toEqual([{ text: 'for <b>x</b>', scopes: '' }]);
    // Plain objects inherit a property of this name, which must not pass for a grammar.
    expect(scopes('for x', 'constructor')).toEqual(['']);
  });
});
