import { writeHexColor } from '~/base/color_text.ts';
import type { Attributes } from '~/editor/core/attributes.ts';
import { readCssColor } from '~/platform/css_color.ts';
import { addressFromOutside } from '../address.ts';
import { type Element, inOwnLine } from './parse_html.ts';

/** How text is read in an element. */
export type Looks = {
  readonly attributes: Attributes;
  /** Whether each blank and line break counts, as in code. */
  readonly keepsBlanks: boolean;
  readonly isHidden?: boolean;
  /** In a line that says itself that it is a list's item: how deep it stands there, from 1 on. */
  readonly listLevel?: number;
  /** Whether the element is the sign that such a line begins with, as "·" or "1.". */
  readonly isListSign?: boolean;
};

export const plainLooks: Looks = { attributes: {}, keepsBlanks: false };

export const attributeIn = ({ attrs }: Element, name: string): string | undefined =>
  attrs.find((attribute) => attribute.name === name)?.value;

/** From 1 to 6, also where only its role says that it is a heading. Null for all else. */
export function headingLevel(element: Element): number | null {
  const { tagName } = element;
  if (/^h[1-6]$/.test(tagName)) return Number(tagName[1]);
  if (attributeIn(element, 'role') !== 'heading' || !inOwnLine.has(tagName)) return null;
  return Math.min(Number(attributeIn(element, 'aria-level')) || 2, 6);
}

const looksOfTags: { readonly [tag: string]: Attributes } = {
  b: { bold: true },
  strong: { bold: true },
  i: { italic: true },
  em: { italic: true },
  u: { underline: true },
  ins: { underline: true },
  s: { strikethrough: true },
  del: { strikethrough: true },
  strike: { strikethrough: true },
  code: { code: true },
  kbd: { code: true },
  samp: { code: true },
  mark: { bg_color: '0xffffff00' },
};

/** The looks around an element with its own over them. A style can also take one back. */
export function looksWithin(element: Element, outer: Looks): Looks {
  const { tagName } = element;
  const own: Record<string, unknown> = Object.hasOwn(looksOfTags, tagName) ? { ...looksOfTags[tagName] } : {};
  const href = tagName === 'a' ? addressFromOutside(attributeIn(element, 'href') ?? '') : null;
  if (href !== null) own.href = href;

  const style = stylesOf(element);
  const weight = style.get('font-weight');
  if (weight) own.bold = weight === 'bold' || weight === 'bolder' || Number.parseInt(weight, 10) >= 500;
  const slant = style.get('font-style');
  if (slant) own.italic = slant === 'italic' || slant.startsWith('oblique');
  const line = style.get('text-decoration-line') ?? style.get('text-decoration');
  // Pages underline and colour their links in ways of their own.
  if (line && tagName !== 'a') {
    own.underline = line.includes('underline') || undefined;
    own.strikethrough = line.includes('line-through') || undefined;
  }
  if (tagName !== 'a') {
    own.font_color = givenColor(style.get('color') ?? (tagName === 'font' && attributeIn(element, 'color')));
    // The former may say more than a colour: "yellow none repeat".
    const ground = (style.get('background') ?? '').match(/[^\s(]+(\([^)]*\))?/g) ?? [];
    own.bg_color = [...ground, style.get('background-color')].map(givenColor).find(Boolean) ?? own.bg_color;
  }
  const blanks = style.get('white-space') ?? style.get('white-space-collapse');
  return {
    attributes: composed(outer.attributes, own),
    keepsBlanks: blanks ? /^(pre|break-spaces)/.test(blanks) : tagName === 'pre' || outer.keepsBlanks,
    isHidden:
      style.get('display') === 'none' ||
      style.get('mso-hide') === 'all' ||
      isForScreenReaders(style) ||
      isRemark(element),
    listLevel: Number(/\blevel(\d)\b/.exec(style.get('mso-list') ?? '')?.[1]) || outer.listLevel,
    isListSign: isListSign(style),
  };
}

function composed(outer: Attributes, own: Attributes): Attributes {
  const attributes: Record<string, unknown> = { ...outer };
  for (const [key, value] of Object.entries(own)) {
    if (value === false) delete attributes[key];
    else if (value !== undefined) attributes[key] = value;
  }
  return attributes;
}

/** Whether words are there but can't be seen: pages give them a place of a single pixel, beside all others. */
export const isForScreenReaders = (style: ReadonlyMap<string, string>): boolean =>
  style.get('position') === 'absolute' &&
  ['width', 'height'].every((side) => /^[01](px)?$/.test(style.get(side) ?? ''));

/** Whether an office's word processor has put a remark beside the text there, or the list of all remarks below it. */
export const isRemark = (element: Element): boolean =>
  attributeIn(element, 'class') === 'MsoCommentReference' ||
  stylesOf(element).get('mso-element') === 'comment-list';

export const isListSign = (style: ReadonlyMap<string, string>): boolean =>
  style.get('mso-list')?.toLowerCase() === 'ignore';

/** Later styles hold. */
export function stylesOf(element: Element): ReadonlyMap<string, string> {
  const styles = new Map<string, string>();
  for (const part of (attributeIn(element, 'style') ?? '').split(';')) {
    const colon = part.indexOf(':');
    if (colon > 0) {
      const value = part.slice(colon + 1).replace(/!important\s*$/, '');
      styles.set(part.slice(0, colon).trim().toLowerCase(), value.trim());
    }
  }
  return styles;
}

/**
 * A colour that somebody gave to words, as it is stored. Greys are none: browsers copy a page's own ink and
 * paper along with each word, and those would be unreadable in the dark.
 */
function givenColor(style: string | false | undefined): string | undefined {
  const color = style ? readCssColor(style) : null;
  if (color === null) return undefined;
  const [alpha, ...channels] = [24, 16, 8, 0].map((shift) => (color >>> shift) & 255);
  const isGrey = Math.max(...channels) - Math.min(...channels) < 24;
  return alpha === 0 || isGrey ? undefined : writeHexColor(color);
}
