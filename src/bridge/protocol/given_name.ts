import { shorten } from '~/base/short_text.ts';

/** Pages used to be stored under this name when nobody had given them one. */
const formerDefaultName = 'Untitled';

/** What somebody has called a page; empty when nobody has. */
export function givenName(storedName: string): string {
  const given = shorten(storedName).trim();
  return given === formerDefaultName ? '' : given;
}
