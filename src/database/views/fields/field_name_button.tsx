import { RowButton } from '~/ui_kit/elements/row_button.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import type { FieldPB } from '~proto/field_pb.ts';
import { fieldTypeIcon } from '../../cells/cell_kinds.ts';

interface FieldNameButtonProps {
  readonly field: Pick<FieldPB, 'name' | 'fieldType'>;
  readonly onTap: () => void;
  readonly radius?: number;
  /** Around icon and name, as in CSS. */
  readonly margin?: number | string;
}

/** A field by the icon of its type and its name. */
export const FieldNameButton = ({ field, onTap, radius, margin = 10 }: FieldNameButtonProps) => (
  <RowButton
    fillRow
    leftIcon={<SvgIcon icon={fieldTypeIcon(field.fieldType)} color="var(--icon-2)" />}
    margin={margin}
    radius={radius}
    onTap={onTap}
  >
    <StyledText overflow="ellipsis">{field.name}</StyledText>
  </RowButton>
);
