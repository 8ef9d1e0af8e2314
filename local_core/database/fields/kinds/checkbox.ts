import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../../../engine/refusal.ts';
import { speaker } from '../../../texts/texts.ts';
import { type FieldKind, utf8, withoutOption } from '../field_kind.ts';

const words = (list: string) => new Set(list.split(' '));
/**
 * Words for a tick and for none, beside the "Yes" and "No" of the app's language. From "wahr" and "falsch" on, they are
 * what spreadsheets write in other languages.
 */
const ticks = words(
  'yes true x 1 ✓ ✔ ☑ ✅ wahr vrai verdadero vero verdadeiro waar prawda pravda истина істина igaz doğru sant sand sann tosi benar',
);
const noTicks = words(
  'no false - 0 ☐ ✗ ✘ ❌ falsch faux falso onwaar fałsz nepravda ложь хибність hamis yanlış falskt falsk usann epätosi salah',
);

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
    const isAmong = (known: ReadonlySet<string>, ownWord: string, text: string) => {
      const word = text.trim().replace('\ufe0f', '').toLowerCase();
      return known.has(word) || word === ownWord.toLowerCase();
    };
    const meansTick = (text: string) => isAmong(ticks, say('Yes'), text);
    const meansNone = (text: string) => isAmong(noTicks, say('No'), text);
    return {
      encode: (content) => utf8(JSON.parse(content)),
      texts: (content) => [content === ticked ? say('Yes') : say('No')],
      fromTexts: (texts) => {
        if (texts.some(meansTick)) return ticked;
        return texts.some(meansNone) ? unticked : '';
      },
      // Refuses what means neither yes nor no, so that it doesn't remove a tick.
      fromTyping: (text) => {
        if (meansTick(text)) return ticked;
        return meansNone(text) ? unticked : refuse(ErrorCode.InvalidParams, 'This is neither yes nor no.');
      },
    };
  },
};
