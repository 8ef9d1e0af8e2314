/**
 * Whether a pressed key is for the word that is being composed: it chooses letters, ends the word or gives it up. Safari
 * tells of the key that ends a word only when the word is done, and then by this number alone.
 */
export const belongsToWord = ({
  isComposing,
  keyCode,
}: Pick<KeyboardEvent, 'isComposing' | 'keyCode'>): boolean => isComposing || keyCode === 229;
