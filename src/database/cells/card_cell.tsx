import { memo } from 'react';
import css from './card_cell.module.css';
import type { CellProps } from './cell_kind.ts';
import { cellKinds } from './cell_kinds.ts';

/** A cell on a board's or a calendar's card. An empty one takes no room. */
export const CardCell = memo(function CardCell(props: CellProps) {
  const { Card, Value } = cellKinds[props.field.field.fieldType];
  return <div className={css.cell}>{Card ? <Card {...props} /> : <Value {...props} style="card" />}</div>;
});
