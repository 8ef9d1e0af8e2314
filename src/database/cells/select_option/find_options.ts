import { FieldType } from '~proto/field_pb.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';

/** The options that contain what somebody searches for, and the name that a new one would have. */
export function filterOptions(
  options: readonly SelectOptionPB[],
  search: string,
): { found: readonly SelectOptionPB[]; newName: string | undefined } {
  const wanted = search.trim();
  const found = options.filter(({ name }) => name.toLowerCase().includes(wanted.toLowerCase()));
  return { found, newName: wanted && !findNamed(found, wanted).length ? wanted : undefined };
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
