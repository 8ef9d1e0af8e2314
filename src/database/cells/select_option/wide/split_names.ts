import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import { findNamed } from '../find_options.ts';

/**
 * The options whose names somebody has ended with a comma, and what is left in the field. A name that no option has
 * stays there: it may be the beginning of a new one.
 */
export function splitNames(
  text: string,
  options: readonly SelectOptionPB[],
): { named: readonly SelectOptionPB[]; rest: string } {
  const parts = text.split(',');
  const last = parts.pop()!;
  const named: SelectOptionPB[] = [];
  const unknown = parts.filter((part) => {
    const option = findNamed(options, part).at(-1);
    if (option) named.push(option);
    return !option;
  });
  return named.length === 0
    ? { named, rest: text }
    : { named, rest: [...unknown.filter((part) => part.trim()), last].join(',').trimStart() };
}
