import { attributeIn, headingLevel, stylesOf } from './element_looks.ts';
import { isFormula } from './formula.ts';
import {
  type Element,
  inOwnLine,
  isText,
  isUnread,
  nearest,
  nodesWithin,
  type TextNode,
} from './parse_html.ts';

/** The elements around words that say how they stand beside others. */
type Place = { readonly [Around in 'line' | 'box' | 'apart']: Element | undefined };

/**
 * Pages set words apart by styles that copied HTML often lacks: there, "Total" on the left and "240 €" on the right are
 * "Total240 €". The plain text beside it has what one sees, and so tells where a line ends.
 */
export function partLines(body: Element, text: string): void {
  const seen = new SeenText(text);
  const lineOf = nearest((element) => inOwnLine.has(element.tagName) || isHeading(element));
  const boxOf = nearest((element) => /display:\s*inline-(flex|grid)/.test(styleIn(element)));
  const apartIn = nearest((element) => !inOwnLine.has(element.tagName) && hasRoomBeside(element));
  const blanksOf = nearest((element) => element.tagName === 'pre' || /white-space:/.test(styleIn(element)));
  let last: (Place & { readonly node: TextNode }) | undefined;
  /** The blanks that the HTML has between the last words and the next. */
  let blanks = '';
  for (const node of nodesWithin(body, (element) => isUnread(element) || isFormula(element))) {
    const place = { line: lineOf(node), box: boxOf(node), apart: apartIn(node) };
    const keepsBlanks = isOfCode(blanksOf(node));
    if (node.nodeName === 'br') last = undefined;
    if (!isText(node)) continue;
    const words = node.value.trim();
    const start = words ? node.value.indexOf(words) : 0;
    blanks += node.value.slice(0, words ? start : undefined);
    if (!words) continue;
    const gap = seen.gapBefore(words);
    if (gap === null) continue;
    if (gap && last && canPart(last, place)) {
      // Where the source has a blank, a sentence goes on. A line break in it says nothing, but in code it is one.
      const isOpen = blanks === '' || keepsBlanks !== blanks.includes('\n');
      if (gap === '\n' && isOpen && !(place.line && isHeading(place.line))) last.node.endsLine = true;
      else if (blanks === '') last.node.value += ' ';
    } else if (last && blanks === '' && !keepsBlanks && last.apart !== place.apart) {
      // A letter alone is the large one that a text begins with.
      if (last.node.value.trim().length > 1 && /^\P{P}/u.test(words)) last.node.value += ' ';
    }
    last = { node, ...place };
    blanks = node.value.slice(start + words.length);
  }
}

/** Whether only a style sets an element apart from the words beside it. */
function hasRoomBeside(element: Element): boolean {
  const style = stylesOf(element);
  if (/left|right/.test(style.get('float') ?? '')) return true;
  const [top, right = top, , left = right] = (style.get('margin') ?? '').split(' ');
  const sides = [left, right, style.get('margin-left'), style.get('margin-right')];
  return sides.some((side = '') => Number.parseFloat(side) * (side.endsWith('em') ? 16 : 1) >= leastRoom);
}

/** In pixels. */
const leastRoom = 4;

const styleIn = (element: Element): string => attributeIn(element, 'style') ?? '';
const isHeading = (element: Element): boolean => headingLevel(element) !== null;

/** Whether each blank counts there. */
const isOfCode = (element: Element | undefined): boolean =>
  element !== undefined && (/white-space:\s*(\w+)/.exec(styleIn(element))?.[1] ?? 'pre') === 'pre';

/** Whether a gap may lie between two texts: not within one inline box, such as a link with an icon. */
const canPart = (one: Place, other: Place): boolean =>
  one.line === other.line && (one.box ? !!other.box && one.box !== other.box : !other.box);

/** The plain text without its blanks, which no two programs write alike. */
class SeenText {
  readonly #signs: string;
  /** What parts the text before a sign, by its place. */
  readonly #gaps = new Map<number, '\n' | '\t'>();
  /** How far the text was matched, and how far without a search. */
  #end = 0;
  #sureEnd = 0;

  constructor(text: string) {
    let signs = '';
    for (const [, blanks, word] of text.matchAll(/(\s*)(\S+)/g)) {
      if (/[\n\t]/.test(blanks!)) this.#gaps.set(signs.length, blanks!.includes('\n') ? '\n' : '\t');
      signs += word;
    }
    this.#signs = signs;
  }

  /**
   * Goes on to the words. Answers with the line break or tab between them and those before, or with nothing where they go
   * on in the line. Null for words that nobody sees.
   */
  gapBefore(words: string): string | null {
    const signs = words.replace(/\s+/g, '');
    const end = this.#end;
    if (this.#signs.startsWith(signs, end)) {
      this.#end += signs.length;
      this.#sureEnd = this.#end;
      return this.#gaps.get(end) ?? '';
    }
    // The plain text may have more than the HTML, such as the signs of a list.
    const near = this.#signs.slice(this.#sureEnd, this.#sureEnd + farthest + signs.length).indexOf(signs);
    if (near < 0) return null;
    this.#end = this.#sureEnd + near + signs.length;
    return '';
  }
}

const farthest = 200;
