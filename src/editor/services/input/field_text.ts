import type { FieldValue } from './field_value.ts';

/**
 * The text in the hidden field. The browser goes through all of it at each key, so of long code only the lines
 * around the selection stand there. Who reads it gets the whole text all the same.
 */
export class FieldText {
  readonly #field: HTMLTextAreaElement;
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
    if (value !== this.#lines) {
      this.#lines = value;
      this.#whole = this.#before + value + this.#behind;
    }
    const text = this.#whole;
    // A phone that selects all that it sees means all there is.
    if (value && selectionStart === 0 && selectionEnd === value.length) {
      return { text, start: 0, end: text.length };
    }
    const { length } = this.#before;
    return { text, start: length + selectionStart, end: length + selectionEnd };
  }

  /** Whether the field can go on with what it holds, although this is selected now. */
  suits({ text, start, end }: FieldValue, isCode: boolean): boolean {
    const [from, to] = [this.#before.length, text.length - this.#behind.length];
    const room = isCode ? reach / 2 : Number.POSITIVE_INFINITY;
    return (from === 0 || start - from >= room) && (to === text.length || to - end >= room);
  }

  put({ text, start, end }: FieldValue, isCode: boolean): void {
    const from = isCode && start > reach ? text.lastIndexOf('\n', start - reach) + 1 : 0;
    const to = isCode ? text.indexOf('\n', end + reach) : -1;
    this.#before = text.slice(0, from);
    this.#behind = to < 0 ? '' : text.slice(to);
    this.#lines = text.slice(from, to < 0 ? text.length : to);
    this.#whole = text;
    this.#field.value = this.#lines;
  }

  select({ start, end }: FieldValue): void {
    const { length } = this.#before;
    this.#field.setSelectionRange(start - length, end - length);
  }
}

/** So many letters on both sides of the selection are in the field at least: more than phones look at. */
const reach = 500;
