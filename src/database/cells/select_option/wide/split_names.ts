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
  const named: SelectOptionPB[] = [];
  const unknown: string[] = [];
  while (parts.length > 1 && !isBeginning(parts.join(), options)) {
    // A comma can belong to a name: the longest one counts.
    let count = parts.length - 1;
    const option = () => findNamed(options, parts.slice(0, count).join()).at(-1);
    while (count > 1 && !option()) count--;
    const found = option();
    if (found) named.push(found);
    else unknown.push(parts[0]!);
    parts.splice(0, count);
  }
  return named.length === 0
    ? { named, rest: text }
    : { named, rest: [...unknown.filter((part) => part.trim()), ...parts].join().trimStart() };
}

/** Whoever goes on may mean the option that begins like this. */
const isBeginning = (text: string, options: readonly SelectOptionPB[]) =>
  options.some(({ name }) => name.toLowerCase().startsWith(text.trimStart().toLowerCase()));
