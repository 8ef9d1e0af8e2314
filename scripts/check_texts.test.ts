/*
 * Tries findGaps and coreTexts on small objects and strings made up here, so no translation file
 * is read.
 */
import { expect, test } from 'vitest';
import { coreTexts, findGaps } from './check_texts.mjs';

const english = { tabs: { home: 'Home' }, views_one: '{{count}} view', views_other: '{{count}} views' };

// For whole numbers Polish has the forms one, few and many, so no `views_other` is asked for.
// "jeden widok" passes without {{count}}, as 1 alone takes that form.
test('each text that a language lacks is named, with its plural forms and values', () => {
  const polish = {
    views_one: 'jeden widok',
    views_few: '{{number}} widoki',
    views_many: '{{count}} widoków',
    'tabs.home': 'Start',
  };
  expect(findGaps('pl-PL', english, polish)).toEqual([
    'lacks tabs.home',
    'views_few has other values than the English text',
    '"tabs.home" is in no English text',
  ]);
});

// {{count}} is taken out before the first letter is looked for, while {{name}} counts as Latin.
test.each([
  ['Velquist مفتوح', 1],
  ['«{{name}}» مفتوح', 1],
  ['\u200FVelquist مفتوح', 0],
  ['{{count}} عرض في Velquist', 0],
  ['Markdown', 0],
])('%s runs the wrong way %i times', (text, times) => {
  const gaps = findGaps('fa', { one: text }, { one: text });
  expect(gaps).toHaveLength(times);
});

test('the texts of the core are found where they are said', () => {
  const source = `
    if (!id) refuse(ErrorCode.RecordNotFound, "It isn't here.");
    new Refusal(
      ErrorCode.Internal,
      'It\\'s broken.',
    );
    add(say('Name'), essay('no'));`;
  expect(coreTexts(source)).toEqual(["It isn't here.", "It's broken.", 'Name']);
});
