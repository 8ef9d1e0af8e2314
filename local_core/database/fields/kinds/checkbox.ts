import { speaker } from '../../../texts/texts.ts';
import { type FieldKind, utf8, withoutOption } from '../field_kind.ts';

const truths = new Set(['yes', 'true', '1', '✓', '✔', '☑', '✅']);

/** What a ticked cell holds, and one whose tick was taken away. As JSON, since a board reads it like choices. */
export const ticked = '"Yes"';
export const unticked = '"No"';

/** Only as a text elsewhere is a tick said in the person's language. */
export const checkbox: FieldKind = {
  keeps: 'json',
  ...withoutOption,
  newName: (say) => say('Checkbox'),
  cells: (_, store) => {
    const say = speaker(store);
    const meansTick = (text: string) => {
      const word = text.trim().toLowerCase();
      return truths.has(word) || word === say('Yes').toLowerCase();
    };
    return {
      encode: (content) => utf8(JSON.parse(content)),
      texts: (content) => [content === ticked ? say('Yes') : say('No')],
      fromTexts: (texts) => (texts.some(meansTick) ? ticked : ''),
      fromTyping: (text) => (meansTick(text) ? ticked : unticked),
    };
  },
};
