/** The text with "12" where it has "۱۲", "१२" or "１２": keyboards write the digits of their own language. */
export const plainDigits = (text: string): string => text.replace(/[^\P{Nd}0-9]/gu, plainDigit);

/** Each script has its ten digits in a row. */
function plainDigit(digit: string): string {
  const code = digit.codePointAt(0)!;
  let zero = code;
  while (/\p{Nd}/u.test(String.fromCodePoint(zero - 1))) zero--;
  return String((code - zero) % 10);
}
