/** The letter that a key means while Control is held: shortcuts have Latin letters on every keyboard. */
export function shortcutLetter({ key, code }: Pick<KeyboardEvent, 'key' | 'code'>): string {
  const latin = key > '~' && /^Key([A-Z])$/.exec(code)?.[1];
  return (latin || key).toLowerCase();
}
