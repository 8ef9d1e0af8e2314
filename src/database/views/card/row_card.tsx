import { memo } from 'react';
import { classes } from '~/ui_kit/elements/classes.ts';
import { TapArea, type TapAreaProps } from '~/ui_kit/elements/tap_area.tsx';
import { CardCell } from '../../cells/card_cell.tsx';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { FieldInfo } from '../../core/fields/field_info.ts';
import type { RowInfo } from '../../core/rows/row_info.ts';
import { openRow } from '../row/open_row.ts';
import css from './row_card.module.css';

interface RowCardProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
  readonly fields: readonly FieldInfo[];
  /** For its ground and frame. */
  readonly className?: string | undefined;
  /** What else its button does, such as being dragged. */
  readonly button?: Partial<TapAreaProps>;
}

/** A row as a card: what it holds, one below the other. A tap opens the row's page, but a tick is set in its place. */
export const RowCard = memo(function RowCard({ database, row, fields, className, button }: RowCardProps) {
  const [name, ...others] = fields.map((field) => (
    <CardCell key={field.field.id} database={database} row={row} field={field} />
  ));
  return (
    <div data-surface className={classes(css.card, className)}>
      <TapArea
        {...button}
        className={css.name}
        pressReach={0}
        onTap={() => void openRow({ viewId: database.viewId, rowId: row.rowId })}
      >
        {name}
      </TapArea>
      {others}
    </div>
  );
});
