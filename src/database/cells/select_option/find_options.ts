import { findWords, plainLetters } from '~/base/find_words.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';

/** The options that have the words that somebody searches for, and the name that a new one would have. */
export function filterOptions(
  options: readonly SelectOptionPB[],
  search: string,
): { found: readonly SelectOptionPB[]; newName: string | undefined } {
  const wanted = search.trim();
  const isFound = findWords(wanted);
  const found = options.filter(({ name }) => isFound(name));
  return { found, newName: wanted && !findMeant(found, wanted).length ? wanted : undefined };
}

/** The options of a name that is typed to choose one: "cafe" means "Café", unless there is one without the accent. */
export function findMeant(options: readonly SelectOptionPB[], name: string): readonly SelectOptionPB[] {
  const named = findNamed(options, name);
  const typed = name.trim().toLowerCase();
  if (named.length > 0 || plainLetters(typed) !== typed) return named;
  return options.filter((option) => plainLetters(option.name) === typed);
}

/** Capital letters make no other name. */
export const findNamed = (options: readonly SelectOptionPB[], name: string): readonly SelectOptionPB[] =>
  registerOf(options).byName.get(name.trim().toLowerCase()) ?? [];

interface Register {
  readonly byName: ReadonlyMap<string, readonly SelectOptionPB[]>;
  /** In a name, with the commas between them. */
  readonly mostParts: number;
}
const registers = new WeakMap<readonly SelectOptionPB[], Register>();

/** Made once for the same options: a pasted sheet may look for thousands of names among thousands. */
function registerOf(options: readonly SelectOptionPB[]): Register {
  const known = registers.get(options);
  if (known) return known;
  const byName = new Map<string, SelectOptionPB[]>();
  for (const option of options) {
    const name = option.name.toLowerCase();
    const alike = byName.get(name);
    if (alike) alike.push(option);
    else byName.set(name, [option]);
  }
  const mostParts = options.reduce((most, { name }) => Math.max(most, name.split(',').length), 1);
  const register = { byName, mostParts };
  registers.set(options, register);
  return register;
}

/**
 * The names of options in a text. Commas or line breaks stand between them, unless they belong to one: that of an option which is there,
 * or of the new one of a field for a single choice.
 */
export function namesIn(
  text: string,
  { fieldType }: { readonly fieldType: FieldType },
  options: readonly SelectOptionPB[],
): readonly string[] {
  const isKnown = (name: string) => findNamed(options, name).length > 0;
  const parts = text.split(/,|[\r\n]+/);
  const { mostParts } = registerOf(options);
  const names = new Set<string>();
  while (parts.length > 0) {
    let count = Math.min(parts.length, mostParts);
    while (count > 1 && !isKnown(parts.slice(0, count).join())) count--;
    names.add(parts.splice(0, count).join().trim());
  }
  names.delete('');
  const all = [...names];
  return fieldType === FieldType.SingleSelect && !all.every(isKnown) ? [text.trim()] : all;
}
