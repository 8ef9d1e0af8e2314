import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import type { CellProps } from './cell_kind.ts';
import { fieldTypeIcon } from './cell_kinds.ts';
import { CellPlace } from './cell_place.tsx';
import css from './mobile_row_detail_property.module.css';

/** One property on a row's page: the field's name above its cell. */
export function MobileRowDetailProperty(props: CellProps) {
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
      <CellPlace {...props} style="mobileRowDetail" />
    </div>
  );
}
