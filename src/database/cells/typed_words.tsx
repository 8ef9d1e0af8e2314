import { type ReactNode, useEffect } from 'react';
import { tellStored } from '~/ui_kit/draft_text_field/draft.ts';
import { useKeptWords } from '~/ui_kit/draft_text_field/use_draft.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { Told } from '~/ui_kit/elements/told.tsx';
import { unread } from '../core/cells/cell_data.ts';
import { useCellData } from '../core/use_database.ts';
import type { CellProps } from './cell_kind.ts';
import { comparableText } from './comparable_text.ts';
import { textPlaceOf } from './ids_of_cell.ts';
import css from './typed_words.module.css';

interface TypedWordsProps {
  readonly cell: CellProps;
  readonly className?: string | undefined;
  /** Tells screen readers why the words were refused. */
  readonly refusal?: string;
  /** What the cell holds. */
  readonly children: ReactNode;
}

/** Shows what was typed in a cell until it is stored, and otherwise the children. Refused words stay until they are corrected. */
export function TypedWords({ cell, className, refusal, children }: TypedWordsProps) {
  const { field } = cell.field;
  const value = useCellData(cell, field.fieldType);
  const place = textPlaceOf(cell);
  const typed = useKeptWords(place);
  useEffect(() => {
    if (typed && value !== unread)
      tellStored(place, comparableText({ fieldType: field.fieldType, value }, cell.field));
  });
  if (typed?.left === undefined) return children;
  return (
    <span
      className={classes(className, typed.isRefused && css.refused)}
      aria-invalid={typed.isRefused || undefined}
    >
      {typed.left}
      {typed.isRefused && refusal && <Told>{refusal}</Told>}
    </span>
  );
}
