import { useEffect, useRef } from 'react';
import { ReorderArea } from '~/ui_kit/drag/reorder_area.tsx';
import { classes } from '~/ui_kit/elements/classes.ts';
import { aboveKeyboard, useKeyboardInset } from '~/ui_kit/sheet/keyboard_inset.ts';
import { useHasMouse } from '~/ui_kit/wide/is_wide.ts';
import { loadWideEditors } from '../../cells/cell_kinds.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { historyOf } from '../history/table_history.ts';
import { openNewRow } from '../row/open_row.ts';
import css from './grid_surface.module.css';
import { GridSurface } from './grid_surface.tsx';
import { PhoneButtons } from './phone_buttons.tsx';

export interface GridTableProps {
  readonly database: DatabaseController;
  /** The view's name, which a screen reader says. */
  readonly name: string;
  readonly isEmbedded: boolean;
  /** The row to go to first. */
  readonly rowId: string | undefined;
}

/** An open grid, in which rows and fields can be put in order. */
export function GridTable(props: GridTableProps) {
  const { database, isEmbedded } = props;
  const hasMouse = useHasMouse();
  useEffect(() => {
    if (hasMouse) loadWideEditors();
  }, [hasMouse]);
  const covered = useKeyboardInset();
  const foot = useRef<HTMLDivElement>(null);
  const openNew = async () => {
    await openNewRow(database);
    // Whoever comes back from its page sees the new row, and the button for the next one.
    foot.current?.querySelector('span')?.scrollIntoView({ block: 'nearest' });
  };
  return (
    <div
      className={classes(css.place, isEmbedded && css.embedded)}
      data-mouse={hasMouse || undefined}
      style={isEmbedded ? undefined : { paddingBlockEnd: aboveKeyboard(covered) }}
    >
      <ReorderArea
        keepsLists
        onMoved={({ kind, id, insteadOf }) =>
          void (kind === 'row'
            ? historyOf(database).moveRow(id, insteadOf!)
            : database.moveField(id, insteadOf!))
        }
      >
        <GridSurface {...props} newRow={foot} openNew={openNew} />
      </ReorderArea>
      {!isEmbedded && !hasMouse && <PhoneButtons database={database} onNewRow={() => void openNew()} />}
    </div>
  );
}
