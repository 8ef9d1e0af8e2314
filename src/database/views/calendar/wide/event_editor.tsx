import { useEffect, useRef } from 'react';
import { useStore } from '~/base/react.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { useCloseOnce, usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { CellHandle, CellProps } from '../../../cells/cell_kind.ts';
import { fieldTypeIcon } from '../../../cells/cell_kinds.ts';
import { EditableCell } from '../../../cells/editable_cell.tsx';
import { PropertyCellContainer } from '../../../cells/wide/property_cell_container.tsx';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { isVisible } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { openRow } from '../../row/open_row.ts';
import { doRowAction } from '../../row/row_actions.tsx';
import { inOrderOfEvent } from '../event_fields.ts';
import css from './event_editor.module.css';

/** An event's name, its date and what else the calendar shows of it, each to be edited in its place. */
export function EventEditor({ database, rowId }: { database: DatabaseController; rowId: string }) {
  const page = usePage();
  const found = useStore(database, ({ rows }) => rows.find((row) => row.rowId === rowId));
  const last = useRef(found);
  if (found) last.current = found;
  useCloseOnce(!found);
  const row = last.current;
  const openFully = async () => {
    if (await page.close()) await openRow({ viewId: database.viewId, rowId });
  };
  return (
    <div className={css.editor}>
      <header className={css.header}>
        <HoverIconButton
          icon={<SvgIcon icon="16x/delete" size={20} color="var(--icon-2)" />}
          tooltipText={t('grid.row.delete')}
          width={20}
          onPressed={() => void doRowAction(database, rowId, 'DeleteRow')}
        />
        <HoverIconButton
          icon={<SvgIcon icon="16x/full_view" size={20} color="var(--icon-2)" />}
          tooltipText={t('document.plugins.database.open')}
          width={20}
          onPressed={() => void openFully()}
        />
      </header>
      {row && <Properties database={database} row={row} />}
    </div>
  );
}

function Properties({ database, row }: { database: DatabaseController; row: RowInfo }) {
  const fields = useStore(database, (state) => state.fields);
  const dateFieldId = useStore(database, (state) => state.layoutSetting?.calendar?.fieldId);
  const [title, ...others] = inOrderOfEvent(
    fields.filter((info) => isVisible(info) || info.field.isPrimary || info.field.id === dateFieldId),
    dateFieldId,
  );
  const name = useRef<CellHandle>(null);
  useEffect(() => {
    name.current?.requestFocus();
  }, []);
  return (
    <>
      {title && (
        <h2
          className={css.title}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || belongsToWord(event.nativeEvent)) return;
            event.preventDefault();
            event.currentTarget.closest<HTMLElement>('[role="dialog"]')?.focus();
          }}
        >
          <EditableCell ref={name} database={database} row={row} field={title} style="rowTitle" />
        </h2>
      )}
      {others.map((field) => (
        <CompactPropertyRow key={field.field.id} database={database} row={row} field={field} />
      ))}
    </>
  );
}

function CompactPropertyRow(cell: CellProps) {
  const { fieldType, name } = cell.field.field;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset has a look of its own
    <div className={css.property} role="group" aria-label={name}>
      <div className={css.field}>
        <SvgIcon icon={fieldTypeIcon(fieldType)} size={14} />
        <StyledText fontSize={11} color="inherit" overflow="ellipsis">
          {name}
        </StyledText>
      </div>
      <PropertyCellContainer {...cell} />
    </div>
  );
}
