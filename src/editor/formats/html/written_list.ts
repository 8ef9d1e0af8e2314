import { plainDigits } from '~/base/writing/plain_digits.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { isListSign, stylesOf } from './element_looks.ts';
import { type Element, isElement, nodesWithin, textIn } from './parse_html.ts';

/**
 * Word processors write a list as mere lines: each says how deep it stands, and begins with its sign, as "·" or "1.". Some
 * of its items may be real ones.
 */
export class WrittenList {
  /** The item that was added last, and those around it. */
  #open: { readonly item: Node; readonly level: number }[] = [];
  /** The number of the last item of each level. */
  readonly #numbers: number[] = [];

  /** Puts the item beneath the one that it belongs to, or behind the blocks. */
  add(blocks: Node[], item: Node, { level, sign }: { level: number; sign: string }): void {
    const first = this.#open[0]?.item;
    // A single line between two items belongs to the list. More end it.
    const isBehindLine = blocks.at(-2) === first && blocks.at(-1)?.type === 'paragraph';
    if (blocks.at(-1) !== first && !isBehindLine) this.#open = [];
    const above = this.#above(level);
    if (above && isBehindLine) above.insert(blocks.pop()!);
    const number = numberOf(sign, (this.#numbers[level] ?? 0) + 1);
    if (item.type === 'numbered_list') item.updateAttributes({ number });
    this.#numbers.length = level;
    this.#numbers[level] = number;
    this.#put(blocks, item, level, above);
  }

  /** Adds a real `li` that directly follows the list. False when it belongs to another list. */
  join(blocks: Node[], item: Node): boolean {
    const level = attributeOf(item.attributes, 'listLevel') as number | null;
    const isNext = this.#open.length > 0 && blocks.at(-1) === this.#open[0]!.item;
    if (level === null || !isNext) return false;
    this.#put(blocks, item, level, this.#above(level));
    return true;
  }

  #above(level: number): Node | undefined {
    while (this.#open.length > 0 && this.#open.at(-1)!.level >= level) this.#open.pop();
    return this.#open.at(-1)?.item;
  }

  #put(blocks: Node[], item: Node, level: number, above: Node | undefined): void {
    item.updateAttributes({ listLevel: level });
    if (above) above.insert(item);
    else blocks.push(item);
    this.#open.push({ item, level });
  }
}

/**
 * What "3.", "2.3", "c)" or "(iii)" counts. Where it can be two numbers, the next one is meant, or else the smaller one.
 */
function numberOf(sign: string, next: number): number {
  const text =
    plainDigits(sign)
      .toLowerCase()
      .match(/\d+|\p{L}+/gu)
      ?.at(-1) ?? '';
  if (/\d/.test(text)) return Number(text);
  const readings = [romanNumber(text), letterNumber(text)].filter((number) => number > 0);
  return readings.includes(next) || readings.length === 0 ? next : Math.min(...readings);
}

/** As lists count by them: Russian ones leave out some letters. */
const alphabets = [
  'abcdefghijklmnopqrstuvwxyz',
  'абвгдежзиклмнопрстуфхцчшщэюя',
  'αβγδεζηθικλμνξοπρστυφχψω',
  '一二三四五六七八九十',
];

/** "c" is the third. Behind "z" they come twice: "aa", "bb". */
function letterNumber(text: string): number {
  const letters = alphabets.find((alphabet) => alphabet.includes(text.charAt(0))) ?? '';
  const isOne = /^(.)\1*$/u.test(text);
  return isOne ? (text.length - 1) * letters.length + letters.indexOf(text.charAt(0)) + 1 : 0;
}

const romanDigits: { readonly [digit: string]: number } = {
  i: 1,
  v: 5,
  x: 10,
  l: 50,
  c: 100,
  d: 500,
  m: 1000,
};

function romanNumber(text: string): number {
  if (!/^m*(cm|cd|d?c{0,3})(xc|xl|l?x{0,3})(ix|iv|v?i{0,3})$/.test(text)) return 0;
  const digits = [...text].map((digit) => romanDigits[digit]!);
  return digits.reduce((sum, digit, at) => (digit < (digits[at + 1] ?? 0) ? sum - digit : sum + digit), 0);
}

export function signOf(line: Element): string {
  for (const node of nodesWithin(line)) {
    if (isElement(node) && isListSign(stylesOf(node))) return textIn(node).trim();
  }
  return '';
}

/** "1.", "a)", "(iv)", "б)" or "十二、", and "01" without anything behind it. */
export const isNumeral = (sign: string): boolean =>
  /^[(（]?(\p{Nd}+|[a-z]{1,7}|\p{L}{1,3})[.)．）、]|^\p{Nd}+\P{L}*$/iu.test(sign) &&
  !/\p{L}{2}\P{L}*\p{N}/u.test(sign);

/** Whether a list counts in words: "§ 3", "Article 2" or "1st". No list here can. */
export const hasWords = (sign: string): boolean => !isNumeral(sign) && /\p{N}|\p{L}{3}/u.test(sign);
