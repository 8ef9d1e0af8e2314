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
