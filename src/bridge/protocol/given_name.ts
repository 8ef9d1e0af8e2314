import { shorten } from '~/base/short_text.ts';

/** Pages used to be stored under this name when nobody had given them one. */
const formerDefaultName = 'Untitled';

/** What somebody has called a page; empty when nobody has. */
export function givenName({ name }: { readonly name: string }): string {
  const given = shorten(name).trim();
  return given === formerDefaultName ? '' : given;
}
