/*
 * Shows the type of a field as a row that opens a list of types to choose from. The row and the
 * list take names and icons from the same two functions, so they agree.
 */
import { t } from '~/ui_kit/translations/index.ts';
import { MenuChoices } from '~/ui_kit/wide/menu_choices.tsx';
import { MenuRow } from '~/ui_kit/wide/menu_row.tsx';
import { OpeningRow } from '~/ui_kit/wide/opening_row.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { fieldTypeIcon } from '../../../cells/cell_kinds.ts';
import { fieldTypeDisplayName } from '../field_types.ts';

/**
 * An enum of numbers also holds its names as values: `enum { A = 0 }` gives "A" and 0. Only the
 * numbers are types.
 */
const types = Object.values(FieldType).filter((type) => typeof type === 'number');

interface FieldTypeRowProps {
  readonly type: FieldType;
  /** Absent for a field that keeps its type. */
  readonly onChanged?: (type: FieldType) => void;
}

/** What a field holds, and all that it could hold. */
export function FieldTypeRow({ type, onChanged }: FieldTypeRowProps) {
  const row = { icon: fieldTypeIcon(type), title: fieldTypeDisplayName(type) };
  // Without a listener there is nothing to open, so the row stands there disabled and keeps its
  // icon and title.
  if (!onChanged) return <MenuRow {...row} disable />;
  const label = t('grid.field.propertyType');
  return (
    <OpeningRow {...row} label={label} width={140} maxHeight={540}>
      <MenuChoices
        label={label}
        choices={types.map((value) => ({
          value,
          title: fieldTypeDisplayName(value),
          icon: fieldTypeIcon(value),
        }))}
        chosen={type}
        onChosen={onChanged}
      />
    </OpeningRow>
  );
}
