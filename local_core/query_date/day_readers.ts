import type { ParsedResult } from 'chrono-node';
import { completeLocale } from '~/base/writing/writing_locale.ts';

/** Finds days in a text of its language. */
export type DayReader = (text: string, now: Date) => ParsedResult[];

/** By language; Chinese has one for each script. The build names their files so that each is kept with its language. */
const readers: Readonly<Record<string, () => Promise<{ parse: DayReader }>>> = {
  ar: () => import('chrono-node/ar'),
  de: () => import('chrono-node/de'),
  es: () => import('chrono-node/es'),
  fr: () => import('chrono-node/fr'),
  id: () => import('chrono-node/id'),
  it: () => import('chrono-node/it'),
  ja: () => import('chrono-node/ja'),
  pt: () => import('chrono-node/pt'),
  ru: () => import('chrono-node/ru'),
  sv: () => import('chrono-node/sv'),
  uk: () => import('chrono-node/uk'),
  vi: () => import('chrono-node/vi'),
  'zh-Hans': () => import('chrono-node/zh/hans'),
  'zh-Hant': () => import('chrono-node/zh/hant'),
};

/** Undefined for English, which is always read, and for languages that have none. */
export async function loadDayReader(locale: string): Promise<DayReader | undefined> {
  const { language, script } = completeLocale(locale);
  const load = readers[language] ?? readers[`${language}-${script}`];
  return (await load?.())?.parse;
}
