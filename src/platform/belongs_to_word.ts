/**
 * Whether a key press belongs to a word that an input method (IME) is composing: it chooses letters, ends the word or
 * cancels it. Safari reports the key that ends the word only afterwards, marked by nothing but the key code 229.
 */
export const belongsToWord = ({
  isComposing,
  keyCode,
}: Pick<KeyboardEvent, 'isComposing' | 'keyCode'>): boolean => isComposing || keyCode === 229;
