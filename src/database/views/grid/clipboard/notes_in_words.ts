import { footnotesIn } from '~/editor/formats/html/footnotes.ts';
import { type Element, nodesWithin } from '~/editor/formats/html/parse_html.ts';
import { wordsIn } from '~/editor/formats/html/read_html.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { CellTexts } from './pasted_texts.ts';

/**
 * What stands in place of the elements of footnotes: each note in brackets where its sign is, and nothing below the words,
 * where it would take a row of its own.
 */
export function notesInWords(body: Element): [Element, string][] {
  return footnotesIn(body).flatMap(({ signs: [reference, sign], note }): [Element, string][] => {
    const words = wordsIn(note).trim().slice(wordsIn(sign).trim().length);
    return [
      [reference, asNote(` (${words.replace(/\s+/g, ' ').trim()})`)],
      [note, ''],
    ];
  });
}

/** Whether it is the sign of a page's note, as in "2,748,109[1]". */
export const isNoteSign = (element: Element): boolean =>
  element.tagName === 'sup' && [...nodesWithin(element)].some(({ nodeName }) => nodeName === 'a');

/** No page can hold this sign. */
export const asNote = (words: string): string => `\0${words}\0`;
const notes = /\0([^\0]*)\0/g;

/**
 * Only texts have room for notes. That of a number stands behind the first text of its row, and a mere sign is left out.
 */
export function withNotes(rows: CellTexts, types: readonly FieldType[]): CellTexts {
  const first = types.indexOf(FieldType.RichText);
  return rows.map((texts) => {
    let moved = '';
    const own = texts.map((text, column) =>
      text.replace(notes, (_, words: string) => {
        if ((types[column] ?? FieldType.RichText) === FieldType.RichText) return words;
        if (words.startsWith(' ')) moved += words;
        return '';
      }),
    );
    return own.map((text, column) => (column === first && moved ? (text + moved).trim() : text));
  });
}
