import { type Attributes, attributeOf } from './attributes.ts';

/**
 * A kind of thing that stands in a line in place of a letter, such as a mention of a page. The letter's attribute of
 * this name says which thing it is.
 */
export type TextObject = {
  readonly attribute: string;
  /** What is copied and read out in its place. */
  readonly toPlainText: (value: unknown) => string;
  /** Names what it shows from elsewhere, such as a page. */
  readonly shows?: (value: unknown) => string | undefined;
  /** Whether that is there for whoever pastes the text. Without it they get its words. */
  readonly isThere?: (shown: string) => Promise<boolean>;
  /** What is left of it in a text that anybody may have written, where not all. */
  readonly fromStranger?: (value: unknown) => unknown;
  /**
   * What stands for an address that is pasted alone. Undefined at once for one that can't name such a thing, and later
   * for one that names nothing here.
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
