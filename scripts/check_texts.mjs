/**
 * Lists what the languages lack: texts of the app (assets/translations/) and of the core (local_core/texts/), plural
 * forms, and {{values}} that the English text has.
 */
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './project.mjs';
import { sourceFiles } from './source_files.mjs';

const valuesIn = (text) => [...text.matchAll(/{{(\w+)}}/g)].map(([, name]) => name).sort();

/** {a: {b: 'text'}} as {'a.b': 'text'}. A name that has a point itself is another one, and stands in quotes. */
const flat = (texts, path = '') =>
  Object.entries(texts).reduce((all, [name, text]) => {
    const key = path + (name.includes('.') ? `"${name}"` : name);
    return Object.assign(all, typeof text === 'string' ? { [key]: text } : flat(text, `${key}.`));
  }, {});

/** Each plural form that a language has for whole numbers, and how many of those up to a thousand take it. */
function pluralForms(locale) {
  const rules = new Intl.PluralRules(locale);
  const forms = new Map();
  for (let count = 0; count <= 1000; count++) {
    const form = rules.select(count);
    forms.set(form, (forms.get(form) ?? 0) + 1);
  }
  return forms;
}

/**
 * Whether a text in a language written from right to left would be shown from left to right: the first letter decides,
 * and may be that of a Latin name. The mark U+200F before it prevents that.
 */
const runsWrongWay = (text) =>
  /^[^\p{L}\u200F]*?(\{\{|\p{Script=Latin})/u.test(text.replace(/\{\{(count|size|status)\}\}/g, '')) &&
  /\p{Script=Arabic}/u.test(text);

/** What a language's texts lack beside the English ones, in a sentence each. */
export function findGaps(locale, english, texts) {
  const [wanted, given] = [flat(english), flat(texts)];
  const gaps = [];
  const compare = (key, ...allowed) => {
    const text = given[key];
    delete given[key];
    if (!text) gaps.push(`lacks ${key}`);
    else if (!allowed.some((values) => `${values}` === `${valuesIn(text)}`)) {
      gaps.push(`${key} has other values than the English text`);
    }
  };
  for (const [key, text] of Object.entries(given)) {
    if (runsWrongWay(text)) gaps.push(`${key} runs to the right: begin it with the mark U+200F`);
  }
  for (const [key, text] of Object.entries(wanted)) {
    const [, name, form] = /^(.*)_(one|other)$/.exec(key) ?? [];
    if (!name || !(`${name}_other` in wanted)) compare(key, valuesIn(text));
    else if (form === 'other') {
      // A form for one number can say it in a word: "a view".
      for (const [form, numbers] of pluralForms(locale)) {
        const values = valuesIn(text);
        const inWords = numbers === 1 ? values.filter((value) => value !== 'count') : values;
        compare(`${name}_${form}`, values, inWords);
      }
    }
  }
  return [...gaps, ...Object.keys(given).map((key) => `${key} is in no English text`)];
}

/** The texts of the core stand in its code, each where it is said. */
export function coreTexts(source) {
  const calls = /\b(?:say\(|(?:refuse|new Refusal)\(\s*[\w.]+,)\s*(?:'((?:[^'\\\n]|\\.)*)'|"([^"\n]*)")/g;
  return [...source.matchAll(calls)].map(([, single, double]) => double ?? single.replaceAll("\\'", "'"));
}

const read = (path) =>
  existsSync(join(root, path)) ? JSON.parse(readFileSync(join(root, path), 'utf8')) : {};

if (process.argv[1] === import.meta.filename) {
  const core = Object.fromEntries(
    sourceFiles('local_core')
      .flatMap((file) => coreTexts(readFileSync(file, 'utf8')))
      .map((text) => [text, text]),
  );
  const english = read('assets/translations/en.json');
  const list = readFileSync(join(root, 'src/ui_kit/translations/supported_locales.ts'), 'utf8');
  const [, names] = /supportedLocales = \[(.*?)\] as const/s.exec(list);
  const locales = [...names.matchAll(/'([\w-]+)'/g)].map(([, locale]) => locale);
  for (const locale of locales.filter((locale) => locale !== 'en')) {
    const files = { 'assets/translations': english, 'local_core/texts': core };
    for (const [folder, texts] of Object.entries(files)) {
      const path = `${folder}/${locale}.json`;
      for (const gap of findGaps(locale, texts, read(path))) {
        console.log(`${path}: ${gap}`);
        process.exitCode = 1;
      }
    }
  }
}
