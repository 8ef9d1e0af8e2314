import { memo, useEffect, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { isKeyboardCalled } from '~/platform/call_keyboard.ts';
import { WidePart } from '~/ui_kit/wide/use_wide_part.ts';
import type { CellHandle } from '../../cells/cell_kind.ts';
import { EditableCell } from '../../cells/editable_cell.tsx';
import { PaperRow } from '../../written/paper_row.tsx';
import css from './mobile_row_detail_body.module.css';
import { MobileRowDetailPropertyList, type PropertyListProps } from './mobile_row_detail_property_list.tsx';
import { RowNotes } from './row_notes.tsx';

/** What the page is drawn with in a wide window. */
export const wideRow = new WidePart(() => import('./wide/wide_row.ts'));

export interface RowDetailProps extends PropertyListProps {
  /** Undefined in a narrow window. */
  readonly wide: typeof wideRow.part;
  /** False for a neighbour of the row on screen. */
  readonly isShown: boolean;
  /** Whether people begin in the row's name. */
  readonly takesFocus: boolean;
  /** Where the toolbar of the notes stands. */
  readonly toolbarPlace: HTMLElement | null;
}

/**
 * What a row's page holds: its name, its properties and, once it is on screen, its notes. The name and the notes stay
 * the same elements when the window becomes wide or narrow: somebody may be writing in them.
 */
export const MobileRowDetailBody = memo(function MobileRowDetailBody({
  wide,
  isShown,
  takesFocus,
  toolbarPlace,
  ...properties
}: RowDetailProps) {
  const { database, row } = properties;
  const looks = wide?.looks ?? css;
  const PropertyList = wide?.RowPropertyList ?? MobileRowDetailPropertyList;
  return (
    <div className={looks.body}>
      {isShown && <PaperRow database={database} row={row} />}
      <div className={looks.banner}>
        {wide && <wide.RowIcon database={database} row={row} />}
        <RowTitle
          className={looks.title}
          database={database}
          row={row}
          takesFocus={takesFocus}
          keepsFocus={wide !== undefined}
        />
      </div>
      <PropertyList {...properties} />
      <div className={looks.notes}>
        {isShown && <RowNotes database={database} row={row} toolbarPlace={toolbarPlace} />}
      </div>
    </div>
  );
});

interface RowTitleProps extends Pick<RowDetailProps, 'database' | 'row' | 'takesFocus'> {
  readonly className: string | undefined;
  /** Also on Enter, which on a phone puts the keyboard away. */
  readonly keepsFocus: boolean;
}

/** The row's name, which can be written in. In a new row that begins at once. */
function RowTitle({ className, database, row, takesFocus, keepsFocus }: RowTitleProps) {
  const primary = useStore(database, ({ fields }) => fields.find(({ field }) => field.isPrimary));
  const cell = useRef<CellHandle>(null);
  const [isBegun] = useState(() => takesFocus || isKeyboardCalled());
  useEffect(() => {
    // Nothing can be drawn at once from within an effect.
    if (isBegun) queueMicrotask(() => cell.current?.requestFocus());
  }, [isBegun]);
  return (
    primary && (
      <h1
        className={className}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || belongsToWord(event.nativeEvent)) return;
          event.preventDefault();
          if (!keepsFocus) (event.target as HTMLElement).blur();
        }}
      >
        <EditableCell ref={cell} database={database} row={row} field={primary} style="rowTitle" />
      </h1>
    )
  );
}
