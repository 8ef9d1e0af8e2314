import { type Attributes, attributeOf } from './attributes.ts';

/**
 * A kind of thing that stands in a line in place of a letter, such as a mention of a page. The letter's attribute of
 * this name says which thing it is.
 */
export type TextObject = {
  readonly attribute: string;
  /** What is copied and read out in its place. */
  readonly toPlainText: (value: unknown) => string;
  /** The id of what it shows from elsewhere, such as of a page. */
  readonly shows?: (value: unknown) => string | undefined;
  /** Whether the person who pastes the text has that, too. Otherwise they get its words. */
  readonly isThere?: (shown: string) => Promise<boolean>;
  /** What is kept of the value in a text from elsewhere, such as a date without its reminder. Without this, all. */
  readonly fromStranger?: (value: unknown) => unknown;
  /**
   * The value for an address that is pasted alone. Undefined at once for an address of another form, and later for one
   * that names nothing here.
   */
  readonly fromAddress?: (address: string) => Promise<unknown> | undefined;
};

/** The letter that is stored in its place. */
export const objectLetter = '$';

/** Whether such a thing is meant, and not the letter itself. Its attribute holds an object, or a formula's text. */
export const standsForObject = (attributes: Attributes | undefined): boolean =>
  attributes !== undefined &&
  (attributeOf(attributes, 'formula') !== null ||
    Object.values(attributes).some((value) => typeof value === 'object' && value !== null));
