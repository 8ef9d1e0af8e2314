import { useEffect } from 'react';
import { type KeptWords, tellStored } from '~/ui_kit/draft_text_field/draft.ts';
import { useKeptWords } from '~/ui_kit/draft_text_field/use_draft.ts';
import type { DateCellDataPB } from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { unread } from '../../core/cells/cell_data.ts';
import { useCellData } from '../../core/use_database.ts';
import type { CellProps } from '../cell_kind.ts';
import { textPlaceOf } from '../ids_of_cell.ts';
import { dateCellMoments } from './date_cell_moments.ts';

/** A date as a text that is another one when the date is. */
export const storedDate = (data: DateCellDataPB | undefined): string => dateCellMoments(data).join(' ');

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
