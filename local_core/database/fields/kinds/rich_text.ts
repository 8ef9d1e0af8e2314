/*
 * Text goes through unchanged in both directions; only several texts arriving from another type
 * are joined, with a comma.
 */
import { type FieldKind, utf8, withoutOption } from '../field_kind.ts';

/** The content is the text itself. */
export const richText: FieldKind = {
  keeps: 'words',
  ...withoutOption,
  newName: (say) => say('Text'),
  cells: () => ({
    encode: utf8,
    texts: (text) => [text],
    fromTexts: (texts) => texts.join(', '),
    fromTyping: (text) => text,
  }),
};
