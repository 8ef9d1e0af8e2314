import { holdWhile } from '~/bridge/unsaved/unsaved_text.ts';
import { Draft, keepRefused, keptWords, leaveWords } from '~/ui_kit/draft_text_field/draft.ts';
import { textOfData } from '../../../cells/cell_contents.ts';
import type { CellProps, WrittenText } from '../../../cells/cell_kind.ts';
import { idsOf, textPlaceOf } from '../../../cells/ids_of_cell.ts';
import { saveText } from '../../../cells/save_text.ts';
import { type Unread, unread } from '../../../core/cells/cell_data.ts';
import { cellTurns } from '../../../core/cells/cell_turns.ts';

/** A cell that is written in its place. */
export type WrittenCell = CellProps & { readonly written: WrittenText };

/** The cell's text as the core has it. */
export function storedText({ database, field, row }: WrittenCell): string | Unread {
  const data = database.cells.get({ rowId: row.rowId, fieldId: field.field.id });
  return data === unread ? unread : textOfData(data, field);
}

/** The same without the signs that only make it easy to read. */
const plainText = (cell: WrittenCell): string | Unread => {
  const stored = storedText(cell);
  return stored === unread ? unread : (cell.written.plain?.(stored) ?? stored);
};

/** Stores what is written in the field of the selected cell, from the first letter or the click until the cell is left. */
export class CellWriting {
  #draft: Draft | undefined;
  /** The text when the writing began. */
  #before: string | Unread;
  #text = '';
  /** Whether more was written than a word that isn't complete yet. */
  #hasWords = false;

  constructor(
    private readonly cell: WrittenCell,
    /** Whether the text is edited, not replaced. What is typed before it is read is put behind it. */
    private readonly goesOn: boolean,
  ) {
    this.#before = keptWords(textPlaceOf(cell))?.left ?? plainText(cell);
  }

  get #isWaiting(): boolean {
    return this.goesOn && this.#before === unread;
  }

  /** Called with the whole text after each letter. Returns false when the first word was cancelled, and nothing is left to write. */
  write(text: string, isComposing: boolean): boolean {
    this.#text = text;
    if (!isComposing && !text && !this.#hasWords && !this.goesOn) {
      this.giveBack();
      return false;
    }
    this.#hasWords ||= !isComposing;
    if (!this.#isWaiting) this.#change(text, isComposing);
    return true;
  }

  #change(text: string, isComposing = false): void {
    this.#draft ??= this.#begin();
    this.#draft.compose(isComposing);
    this.#draft.change(text, this.#save);
  }

  /** Called when the cell may hold another text. Returns the field's new text, if it changes. */
  follow(): string | undefined {
    const plain = plainText(this.cell);
    if (plain === unread) return undefined;
    const isNews = plain !== this.#before;
    if (this.#draft) {
      if (this.#before === unread) this.#before = plain;
      this.#draft.arrive(storedText(this.cell) as string);
    } else if (isNews && !keptWords(textPlaceOf(this.cell))) {
      this.#before = plain;
      const typed = this.#text;
      if (typed) this.#change(plain + typed);
      return plain + typed;
    }
    return undefined;
  }

  /** Ends the writing and restores the text that was there before. */
  giveBack(): void {
    if (this.#before === unread) this.#draft?.takeBack();
    else if (this.#draft) this.#change(this.#before);
    this.#draft?.leaveBehind();
  }

  /** Ends the writing. The cell shows the new text while it is being stored. */
  leave(): void {
    if (this.#isWaiting) void writeBehind(this.cell, this.#text);
    // A refused text that was opened and left as it was is sent again.
    else if (!this.#draft && this.#isRefused) this.#change(this.#before as string);
    this.#draft?.leaveBehind();
  }

  get #isRefused(): boolean {
    return keptWords(textPlaceOf(this.cell))?.isRefused === true;
  }

  /** For a page that closes. */
  async flush(): Promise<void> {
    await this.#draft?.flush();
  }

  #begin(): Draft {
    const draft = new Draft(() => {}, this.cell.written.savesInPauses ?? true, textPlaceOf(this.cell));
    const stored = storedText(this.cell);
    draft.takeOver(stored === unread ? undefined : stored);
    draft.attend();
    draft.enter(this.#text);
    return draft;
  }

  readonly #save = (text: string, saving?: Parameters<typeof saveText>[2]) =>
    saveText(this.cell, text, saving);
}

/** Adds words to a text that isn't read yet. Later changes wait for it. */
async function writeBehind(cell: WrittenCell, words: string): Promise<void> {
  if (!words.trim()) return;
  const place = textPlaceOf(cell);
  const done = cellTurns().hold(async (turns) => {
    await cell.database.cells.read(idsOf(cell));
    const text = plainText(cell);
    if (text === unread) return keepRefused(place, [], words);
    leaveWords(place, text + words, storedText(cell) as string, (all, saving) =>
      saveText(cell, all, { ...saving, turns }),
    );
  });
  await holdWhile(done, place, '', words);
}
