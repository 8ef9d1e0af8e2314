/** With Alt, Control or Command an arrow is the browser's: it goes back, for example. */
export const isBrowsersKey = ({
  altKey,
  ctrlKey,
  metaKey,
}: Pick<KeyboardEvent, 'altKey' | 'ctrlKey' | 'metaKey'>): boolean => altKey || ctrlKey || metaKey;
