import { type Attributes, isBlank } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import { Node } from '~/editor/core/node.ts';
import { imageNode } from '~/editor/core/node_builders.ts';
import { objectLetter } from '~/editor/core/text_object.ts';
import { append, makeInsert, type TextOperation } from '~/editor/core/text_operation.ts';
import { isOwnFile, lostPicture } from '../address.ts';
import { attributeIn, type Looks, stylesOf } from './element_looks.ts';
import type { Element } from './parse_html.ts';

/** Text that stands side by side in a page, until a block ends it. */
export class TextLine {
  /** Whether the box in the line is ticked; null without a box. */
  isChecked: boolean | null = null;
  hasWords = false;
  readonly #text: TextOperation[] = [];
  readonly #images: Node[] = [];
  /** What has come since the last word, and counts only when another one follows. */
  #breaks = 0;
  #blank: Attributes | null = null;

  /** Blanks and line breaks of the source count as one blank, and as none at the edges of a line. */
  add(source: string, { attributes, keepsBlanks }: Looks): void {
    const text = keepsBlanks ? source.replace(/\r\n?/g, '\n') : source.replace(/[ \t\n\r\f]+/g, ' ');
    const words = keepsBlanks ? text : text.replace(/^ | $/g, '');
    if (!keepsBlanks && text.startsWith(' ')) this.#blank ??= attributes;
    if (!words) return;
    this.hasWords = true;
    this.#insert(words, attributes);
    if (!keepsBlanks && text.endsWith(' ')) this.#blank = attributes;
  }

  /** A formula is one letter of the text. */
  addFormula(formula: string, { attributes }: Looks): void {
    if (!formula) return;
    this.hasWords = true;
    this.#insert(objectLetter, { ...attributes, formula });
  }

  addBreak(): void {
    this.#breaks++;
    this.#blank = null;
  }

  /** A picture goes below the line. A small one among the words, such as an emoji, is replaced by its `alt` text. */
  addImage(image: Element, { attributes }: Looks): void {
    const said = attributeIn(image, 'alt');
    const words = said ?? '';
    const [width, height] = [sizeIn(image, 'width'), sizeIn(image, 'height')];
    const isSign = isEmoji(words) || (said !== undefined && height !== undefined && height <= highestSign);
    // Pictures of a few pixels only make room, or count the readers of a mail.
    if (Math.min(width ?? largestGap + 1, height ?? largestGap + 1) <= largestGap) return;
    const source = attributeIn(image, 'src')?.trim() ?? '';
    const name = pictureAddress(source) ?? (isOwnFile(source) || words.trim() ? lostPicture : null);
    if (!isSign) {
      if (name) this.#images.push(imageNode({ name, width, height }));
    } else if (words.trim()) {
      this.hasWords = true;
      this.#insert(words, attributes);
    }
  }

  #insert(text: string, attributes: Attributes): void {
    const isAtStart = this.#text.length === 0 || this.#breaks > 0;
    if (this.#breaks > 0) append(this.#text, makeInsert('\n'.repeat(this.#breaks)));
    if (this.#blank && !isAtStart) append(this.#text, makeInsert(' ', this.#blank));
    append(this.#text, makeInsert(text, isBlank(attributes) ? null : attributes));
    this.#breaks = 0;
    this.#blank = null;
  }

  /** The blocks that the line makes: mostly one, and none when nothing stood in it. */
  end(): Node[] {
    return [...this.#endWords(), ...this.#images];
  }

  #endWords(): Node[] {
    const paragraph = (delta: readonly TextOperation[]) =>
      new Node({ type: 'paragraph', attributes: { delta } });
    if (this.isChecked !== null) {
      const attributes = { checked: this.isChecked, delta: this.#text };
      return [new Node({ type: 'todo_list', attributes })];
    }
    if (!this.hasWords && this.#images.length > 0) return [];
    if (!this.hasWords) return Array.from({ length: this.#breaks }, () => paragraph([]));
    // The last line break before the end of a block shows nothing.
    if (this.#breaks > 1) append(this.#text, makeInsert('\n'.repeat(this.#breaks - 1)));
    const [only] = this.#text;
    const isEmpty = this.#text.length === 1 && only && 'insert' in only && /^\s*$/.test(only.insert);
    if (isEmpty && only.insert.includes('\n')) return [];
    // So that it has a height, an empty line of other programs holds a blank that can't break.
    if (isEmpty && /^\u00a0+$/.test(only.insert)) return [paragraph([])];
    const text = new Delta(this.#text);
    const endsInBreak = this.#breaks === 0 && text.toPlainText().endsWith('\n');
    return [paragraph(endsInBreak ? text.slice(0, text.length - 1).operations : this.#text)];
  }
}

/** In pixels. */
const largestGap = 3;
/** In pixels. A picture up to this height that has an `alt` text, even an empty one, is a sign in the line. */
const highestSign = 32;

const pixelsOf: { readonly [unit: string]: number } = { px: 1, ex: 8, em: 16 };

function sizeIn(image: Element, side: 'width' | 'height'): number | undefined {
  const size = stylesOf(image).get(side) ?? attributeIn(image, side) ?? '';
  const [, number, unit = 'px'] = /^([\d.]+)(px|ex|em)?$/.exec(size.trim()) ?? [];
  return number ? Math.round(Number(number) * pixelsOf[unit]!) : undefined;
}

/** On the web, in this browser, or the picture itself. No other address leads anywhere from here. */
function pictureAddress(address: string): string | null {
  if (/^(data:image\/(?!svg)|blob:)/i.test(address)) return address;
  return /^https?:/i.test(address) && URL.canParse(address) ? address : null;
}

const isEmoji = (words: string): boolean =>
  /^(\p{Extended_Pictographic}|\p{Regional_Indicator}|[\d#*]\ufe0f?\u20e3)/u.test(words) && words.length < 16;
