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
  options.filter((option) => option.name.toLowerCase() === name.trim().toLowerCase());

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
  const longest = Math.max(1, ...options.map(({ name }) => name.split(',').length));
  const names = new Set<string>();
  while (parts.length > 0) {
    let count = Math.min(parts.length, longest);
    while (count > 1 && !isKnown(parts.slice(0, count).join())) count--;
    names.add(parts.splice(0, count).join().trim());
  }
  names.delete('');
  const all = [...names];
  return fieldType === FieldType.SingleSelect && !all.every(isKnown) ? [text.trim()] : all;
}
