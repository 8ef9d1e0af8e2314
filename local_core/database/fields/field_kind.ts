import type { Store } from '../../store/store.ts';
import type { Say } from '../../texts/texts.ts';
import type { Field } from './field.ts';

/** What sets the fields of one type apart from the others. */
export interface FieldKind {
  /**
   * What the store keeps of a cell: words as they were written, the digits of a number, or JSON, which boards can
   * read in SQL.
   */
  readonly keeps: 'words' | 'digits' | 'json';
  /** The name of a new field. */
  newName(say: Say): string;
  /** The type option of a new field. Empty for a type without one. */
  newOption(store: Store): Uint8Array;
  /** Makes a type option sound that a screen has sent, or refuses it. Throws when it can't be read. */
  checkOption(option: Uint8Array, former?: Uint8Array): Uint8Array;
  /** The ways of this field's cells. They are made once for each request. */
  cells(field: Field, store: Store): CellForm;
  /** What a copied cell holds, as an SQL expression, where that isn't all of its content. */
  readonly copiedContent?: string;
}

/**
 * How the cells of one field are written and read. The store keeps each cell as a text, its content; the
 * empty content is a cell without a value.
 */
export interface CellForm {
  /** The cell as the screens get it. */
  encode(content: string): Uint8Array;
  /** What the screens show of it: one text, or one for each option or task. */
  texts(content: string): string[];
  /** The content that comes nearest to these texts, for a cell whose field had another type. */
  fromTexts(texts: readonly string[]): string;
  /** Reads what was typed into a cell that held something else before. Absent where cells aren't typed. */
  fromTyping?(text: string, former?: string): string;
}

/** For types without a type option. */
export const withoutOption = {
  newOption: () => new Uint8Array(),
  checkOption: () => new Uint8Array(),
};

export const utf8 = (text: string) => new TextEncoder().encode(text);

/** For cells with one number or date. Several options or tasks give none: "May 5" and "2027" aren't one date. */
export const onlyText = (texts: readonly string[]): string => (texts.length === 1 ? texts[0]! : '');
