/** The texts of all members with this name, from JSON that ends early or has a damaged place. */
export function wordsIn(json: string, member: string): string[] {
  // Lost parts of the store are read as zeros, and no JSON has such signs.
  const [, ...texts] = json.replace(/\p{Cc}+/gu, '').split(`"${member}":"`);
  const escapedOrEnd = /\\(?:u[\da-fA-F]{4}|["\\/bfnrt])|".*/gs;
  const read = (found: string) => (found.startsWith('"') ? '' : JSON.parse(`"${found}"`));
  return texts.map((text) => text.replace(escapedOrEnd, read));
}
