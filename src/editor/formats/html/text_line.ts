import { type Attributes, isBlank } from '~/editor/core/attributes.ts';
import { Node } from '~/editor/core/node.ts';
import { imageNode } from '~/editor/core/node_builders.ts';
import { append, makeInsert, type TextOperation } from '~/editor/core/text_operation.ts';
import { addressFromOutside } from '../address.ts';
import type { Looks } from './element_looks.ts';

/** Text that stands side by side in a page, until a block ends it. */
export class TextLine {
  /** Whether the box in the line is ticked; null without a box. */
  isChecked: boolean | null = null;
  readonly #text: TextOperation[] = [];
  readonly #images: string[] = [];
  #hasWords = false;
  /** What has come since the last word, and counts only when another one follows. */
  #breaks = 0;
  #blank: Attributes | null = null;

  /** Blanks and line breaks of the source count as one blank, and as none at the edges of a line. */
  add(source: string, { attributes, keepsBlanks }: Looks): void {
    const text = keepsBlanks ? source.replace(/\r\n?/g, '\n') : source.replace(/[ \t\n\r\f]+/g, ' ');
    const words = keepsBlanks ? text : text.replace(/^ | $/g, '');
    if (!keepsBlanks && text.startsWith(' ')) this.#blank ??= attributes;
    if (!words) return;
    this.#hasWords = true;
    this.#insert(words, attributes);
    if (!keepsBlanks && text.endsWith(' ')) this.#blank = attributes;
  }

  addBreak(): void {
    this.#breaks++;
    this.#blank = null;
  }

  /** Beside words a picture's own ones take its place, linked to it. */
  addImage(source: string, alternative: string, { attributes }: Looks): void {
    const address = addressFromOutside(source);
    if (address?.startsWith('http')) {
      this.#images.push(address);
      if (alternative) this.#insert(alternative, { href: address, ...attributes });
    } else if (alternative.trim()) {
      this.#hasWords = true;
      this.#insert(alternative, attributes);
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
    const paragraph = (delta: readonly TextOperation[]) =>
      new Node({ type: 'paragraph', attributes: { delta } });
    if (this.isChecked !== null) {
      const attributes = { checked: this.isChecked, delta: this.#text };
      return [new Node({ type: 'todo_list', attributes })];
    }
    if (!this.#hasWords && this.#images.length > 0) {
      return this.#images.map((url) => imageNode({ name: url }));
    }
    if (!this.#hasWords) return Array.from({ length: this.#breaks }, () => paragraph([]));
    // The last line break before the end of a block shows nothing.
    if (this.#breaks > 1) append(this.#text, makeInsert('\n'.repeat(this.#breaks - 1)));
    const [only] = this.#text;
    const isEmpty = this.#text.length === 1 && only && 'insert' in only && /^\s*$/.test(only.insert);
    if (isEmpty && only.insert.includes('\n')) return [];
    return [paragraph(this.#text)];
  }
}
