import { useRef } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import type { CellHandle, CellProps } from './cell_kind.ts';
import { fieldTypeIcon } from './cell_kinds.ts';
import { EditableCell } from './editable_cell.tsx';
import css from './mobile_row_detail_property.module.css';

/** One property on a row's page: the field's name above its cell. The whole cell takes taps, as in a grid. */
export function MobileRowDetailProperty(props: CellProps) {
  const cell = useRef<CellHandle>(null);
  const { fieldType, name } = props.field.field;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset has a look of its own
    <div className={css.property} role="group" aria-label={name}>
      <div className={css.field}>
        <SvgIcon icon={fieldTypeIcon(fieldType)} size={16} />
        <StyledText color="inherit" overflow="ellipsis">
          {name}
        </StyledText>
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: keys go to what stands in the cell */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: keys go to what stands in the cell */}
      <div
        onClick={({ currentTarget, target }) => {
          const tapped = (target as Element).closest('input, textarea, button, a');
          // What opens from a cell lies elsewhere on the page, and keeps its taps.
          if (!tapped && currentTarget.contains(target as Node)) cell.current?.requestFocus();
        }}
      >
        <EditableCell ref={cell} {...props} style="mobileRowDetail" />
      </div>
    </div>
  );
}
