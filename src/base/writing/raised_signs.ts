import { plainDigits } from './plain_digits.ts';

/** Whether raised words can stay on the line, as "1st" and "[3]". A letter that may stand for a number can't: 2ⁿ. */
export const isReadOnLine = (words: string): boolean =>
  /\p{L}{2}|^\s*\[/u.test(words) || (!/\p{N}/u.test(words) && /[^\P{L}ijkmnptxyz]/u.test(words));

/** Parts as "½" are digits, too. */
export const rise = (text: string, signs: ReadonlyMap<string, string>): string =>
  plainDigits(text.replace(/\p{No}/gu, (sign) => sign.normalize('NFKD'))).replace(
    /\S/gu,
    (sign) => signs.get(sign) ?? sign,
  );

const levelSigns = [...'0123456789+-−–=()'];
const signsAs = (written: string, letters: string, writtenLetters: string): ReadonlyMap<string, string> =>
  new Map([
    ...[...written].map((sign, index) => [levelSigns[index]!, sign] as const),
    ...[...writtenLetters].map((sign, index) => [letters[index]!, sign] as const),
  ]);

export const raisedSigns = signsAs(
  '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻⁻⁼⁽⁾',
  'abcdefghijklmnoprstuvwxyz',
  'ᵃᵇᶜᵈᵉᶠᵍʰⁱʲᵏˡᵐⁿᵒᵖʳˢᵗᵘᵛʷˣʸᶻ',
);
export const loweredSigns = signsAs('₀₁₂₃₄₅₆₇₈₉₊₋₋₋₌₍₎', 'aehijklmnoprstuvx', 'ₐₑₕᵢⱼₖₗₘₙₒₚᵣₛₜᵤᵥₓ');
