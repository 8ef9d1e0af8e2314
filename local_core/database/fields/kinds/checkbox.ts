import { type FieldKind, utf8, withoutOption } from '../field_kind.ts';

const truths = new Set(['yes', 'true', '1']);

/** What a ticked cell holds, and one whose tick was taken away. As JSON, since a board reads it like choices. */
export const ticked = '"Yes"';
export const unticked = '"No"';

export const checkbox: FieldKind = {
  ...withoutOption,
  newName: (say) => say('Checkbox'),
  cells: () => ({
    encode: (content) => utf8(JSON.parse(content)),
    texts: (content) => [JSON.parse(content)],
    fromTexts: (texts) => (texts.some((text) => truths.has(text.trim().toLowerCase())) ? ticked : ''),
    fromTyping: (text) => (text === 'Yes' ? ticked : unticked),
  }),
};
