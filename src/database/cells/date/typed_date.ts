import { useEffect } from 'react';
import { storedDate } from '~/bridge/unsaved/stored_texts.ts';
import { type KeptWords, tellStored } from '~/ui_kit/draft_text_field/draft.ts';
import { useKeptWords } from '~/ui_kit/draft_text_field/use_draft.ts';
import { FieldType } from '~proto/field_pb.ts';
import { unread } from '../../core/cells/cell_data.ts';
import { useCellData } from '../../core/use_database.ts';
import type { CellProps } from '../cell_kind.ts';
import { textPlaceOf } from '../ids_of_cell.ts';

/** What was typed as the cell's date, until it is read. What is none stays, until the cell gets another date. */
export function useTypedDate(cell: CellProps): KeptWords | undefined {
  const data = useCellData(cell, FieldType.DateTime);
  const place = textPlaceOf(cell);
  const typed = useKeptWords(place);
  useEffect(() => {
    if (typed && data !== unread) tellStored(place, storedDate(data));
  });
  return typed;
}
