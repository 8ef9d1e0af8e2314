import type { FieldValue } from './field_value.ts';

/**
 * The text in the hidden field. The browser goes through all of it at each key, so of code and of very long texts only
 * the lines around the selection stand there, or a part of them. Who reads it gets the whole text all the same.
 */
export class FieldText {
  readonly #field: HTMLTextAreaElement;
  /** A further blank that stands before the lines at times: see `put`. */
  #lead = '';
  /** The lines in the field, and what stands before and behind them. */
  #lines = '';
  #before = '';
  #behind = '';
  /** All of it as one text: to join long ones takes time. */
  #whole = '';

  constructor(field: HTMLTextAreaElement) {
    this.#field = field;
  }

  read(): FieldValue {
    const { value, selectionStart, selectionEnd } = this.#field;
    const lead = value.startsWith(this.#lead) ? this.#lead.length : 0;
    const lines = value.slice(lead);
    if (lines !== this.#lines) {
      this.#lines = lines;
      this.#whole = this.#before + lines + this.#behind;
    }
    const text = this.#whole;
    // When a phone selects all that the field holds, it selects the whole text.
    if (value && selectionStart === 0 && selectionEnd === value.length) {
      return { text, start: 0, end: text.length };
    }
    const offsetOf = (place: number) => this.#before.length + Math.max(0, place - lead);
    return { text, start: offsetOf(selectionStart), end: offsetOf(selectionEnd) };
  }

  /** Whether the field can go on with what it holds, although this is selected now. */
  suits({ text, start, end }: FieldValue, isCode: boolean): boolean {
    const [from, to] = [this.#before.length, text.length - this.#behind.length];
    const room = isCode || !isHeldWhole(text) ? reach / 2 : Number.POSITIVE_INFINITY;
    return (from === 0 || start - from >= room) && (to === text.length || to - end >= room);
  }

  /**
   * Puts the text into the field. A screen reader reads a line when the caret moves. From one block's start to
   * another's it wouldn't move in the field, so a further blank before the text is added or removed then.
   */
  put({ text, start, end }: FieldValue, isCode: boolean, isOtherBlock = false): void {
    const [from, to] = isCode || !isHeldWhole(text) ? linesAround(text, start, end) : [0, text.length];
    this.#before = text.slice(0, from);
    this.#behind = text.slice(to);
    this.#lines = text.slice(from, to);
    this.#whole = text;
    const caret = this.#lead.length + end - from;
    if (isOtherBlock && caret === this.#field.selectionEnd) this.#lead = this.#lead ? '' : ' ';
    this.#field.toggleAttribute(hasFurtherBlank, this.#lead !== '');
    this.#field.value = this.#lead + this.#lines;
  }

  select({ start, end }: FieldValue): void {
    const before = this.#before.length - this.#lead.length;
    this.#field.setSelectionRange(start - before, end - before);
  }
}

/** Marks a field that has a further blank before its text: see `put`. */
export const hasFurtherBlank = 'data-further-blank';

/** So many letters on both sides of the selection are in the field at least: more than phones look at. */
const reach = 500;
/** Of a line that goes on for longer than this only a part is there. */
const farthest = 5000;

/** Longer texts aren't words that somebody has written in one go. */
export const isHeldWhole = ({ length }: { length: number }): boolean => length <= 50_000;

function linesAround(text: string, start: number, end: number): [from: number, to: number] {
  const from = start > reach ? text.lastIndexOf('\n', start - reach) + 1 : 0;
  const to = text.indexOf('\n', end + reach);
  return [
    wholeCharacter(text, Math.max(from, start - farthest)),
    wholeCharacter(text, Math.min(to < 0 ? text.length : to, end + farthest)),
  ];
}

/** The offset, or the one before it where a character of two halves stands around it. */
const wholeCharacter = (text: string, offset: number): number =>
  /[\udc00-\udfff]/.test(text.charAt(offset)) ? offset - 1 : offset;
