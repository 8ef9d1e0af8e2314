/**
 * Whether a key press belongs to the composition of a word by an input method (IME): it chooses letters, ends the word
 * or cancels it. Safari reports the key that ends the word after the composition, and marks it only by the key code
 * 229.
 */
export const belongsToWord = ({
  isComposing,
  keyCode,
}: Pick<KeyboardEvent, 'isComposing' | 'keyCode'>): boolean => isComposing || keyCode === 229;
