/*
 * Lays out one property of a row as a handle and a cell. The handle has two uses: dragged, it
 * moves the property within the list around it, and tapped, it opens the field editor. The cell
 * beside it depends on the field's type, and gets all the props that came in.
 */
import { useRef } from 'react';
import { DragHandle } from '~/ui_kit/drag/drag_handle.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TooltipWrapper } from '~/ui_kit/elements/tooltip.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { CellProps } from '../../../cells/cell_kind.ts';
import { fieldTypeIcon } from '../../../cells/cell_kinds.ts';
import { RowDetailChecklistCell } from '../../../cells/checklist/wide/row_detail_checklist_cell.tsx';
import { PropertyCellContainer } from '../../../cells/wide/property_cell_container.tsx';
import { openFieldEditor } from '../../fields/open_field_editor.ts';
import css from './wide_row.module.css';

/** One property: its name, by which it is moved and which leads to all that can be changed of the field, and its cell. */
export function RowPropertyCell(cell: CellProps) {
  const { database, field } = cell;
  const { id: fieldId, fieldType, name } = field.field;
  // The editor opens at the name and not at the whole handle, which also holds the grip.
  const label = useRef<HTMLSpanElement>(null);
  // The ref is read at the tap, when the label is surely mounted.
  const openEditor = () =>
    void openFieldEditor({ database, fieldId, target: label.current!, page: 'details' });
  // The group carries the field's name, so that the cell is announced together with the property
  // it belongs to. Checklists have a cell of their own for this page; all other types share one
  // container.
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset has a look of its own
    <div className={css.property} role="group" aria-label={name}>
      <DragHandle className={css.handle} aria-haspopup="dialog" onTap={openEditor}>
        <TooltipWrapper message={t('grid.rowPage.fieldDragElementTooltip')}>
          <span className={css.grip}>
            <SvgIcon icon="16x/drag_element" size={16} color="var(--icon-2)" />
          </span>
        </TooltipWrapper>
        <span ref={label} className={css.field}>
          <SvgIcon icon={fieldTypeIcon(fieldType)} size={16} />
          <StyledText fontSize={13} color="inherit" overflow="ellipsis">
            {name}
          </StyledText>
        </span>
      </DragHandle>
      {fieldType === FieldType.Checklist ? (
        <RowDetailChecklistCell {...cell} />
      ) : (
        <PropertyCellContainer {...cell} />
      )}
    </div>
  );
}
