import { storedDate } from '~/bridge/unsaved/stored_texts.ts';
import { chooseTyped, isBackwards } from '~/notifications/date_picker/chosen_date.ts';
import { readInWords } from '~/notifications/date_picker/wide/typed_day.ts';
import { tellUnread } from '~/notifications/date_picker/wide/unread_words.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { keptWords, leaveWords, takeBackRefused } from '~/ui_kit/draft_text_field/draft.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { cellValue, ifRead } from '../../../core/cells/cell_data.ts';
import { cellTurns } from '../../../core/cells/cell_turns.ts';
import type { StoredCell } from '../../cell_kind.ts';
import { idsOf, textPlaceOf } from '../../ids_of_cell.ts';
import { changeCellDate } from '../change_cell_date.ts';

/** Reads what was typed as an end of a cell's date, such as "next friday". Answers false when it is none. */
export const writeDateInWords = (
  cell: StoredCell,
  end: 'start' | 'end',
  words: string,
  before = cellTurns(),
): Promise<boolean> =>
  // What is chosen while it is being read comes after it.
  before.hold(async (turns) => {
    const typed = await readInWords(words);
    if (!typed) return false;
    const change = changeCellDate(
      idsOf(cell),
      (date) => {
        const chosen = chooseTyped(date, end, typed);
        if (!isBackwards({ ...date, ...chosen })) return chosen;
        showMessage(t('datePicker.endBeforeStart'));
        return {};
      },
      turns,
    );
    if ((await runCommand(change)).kind === 'failure') return false;
    // It may be the date that was there all the time.
    takeBackRefused(textPlaceOf(cell));
    return true;
  });

/**
 * The same when the editor has closed: nobody waits for that. What is no date stays in the cell as it was typed, to be
 * mended, as a number does.
 */
export function leaveTypedDate(cell: StoredCell, words: string): void {
  const { cells } = cell.database;
  const cellId = idsOf(cell);
  const stored = storedDate(ifRead(cellValue(cells.get(cellId), [FieldType.DateTime])));
  leaveWords(textPlaceOf(cell), words.trim(), stored, async (text, saving) => {
    // Somebody has taken the words back.
    if (text === stored) return { kind: 'success' };
    return cellTurns().hold((turns) => {
      const read = async () => {
        const isRead = await writeDateInWords(cell, 'start', text, turns);
        // The words stand there until the date does.
        if (isRead) await cells.read(cellId);
        else tellUnread(text, t('grid.field.invalidDate'));
        return { kind: isRead ? 'success' : 'failure' } as const;
      };
      // Also words that are no date are there to be taken back.
      return saving?.isAgain ? read() : turns.change(cellId, read, turns.step, saving?.replaced);
    });
  });
}

/** Removes words that are no date, and that somebody has emptied. They are there to be taken back, too. */
export function dropTypedDate(cell: StoredCell): void {
  const place = textPlaceOf(cell);
  if (!keptWords(place)?.isRefused) return;
  void cellTurns().change(idsOf(cell), async () => {
    takeBackRefused(place);
    return { kind: 'success' };
  });
}
