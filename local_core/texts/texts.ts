import { loadDates } from '~/base/writing/date_format.ts';
import { appLanguage } from '../settings/app_language.ts';
import type { Store } from '../store/store.ts';

/** The English sentences of the core, as they stand in its code, with what another language says for each. */
type Texts = Readonly<Record<string, string>>;

const files = import.meta.glob<Texts>('./*.json', { import: 'default' });
const loaded = new Map<string, Texts>();

/** Has a language ready before anything is said in it. One without texts is spoken in English. */
export async function loadTexts(language: string | undefined): Promise<void> {
  const load = files[`./${language}.json`];
  if (!language || !load || loaded.has(language)) return;
  const [texts] = await Promise.all([load(), loadDates(language)]);
  loaded.set(language, texts);
}

export type Say = (english: string) => string;

/** Says the core's own texts in the language of the app. `npm run check` finds each where it is said. */
export function speaker(store: Store): Say {
  const texts = loaded.get(appLanguage(store) ?? '');
  return (english) => texts?.[english] ?? english;
}
