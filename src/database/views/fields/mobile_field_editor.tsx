import type { ReactNode } from 'react';
import { OpeningTile } from '~/ui_kit/option_tile/opening_tile.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { FieldType } from '~proto/field_pb.ts';
import { fieldTypeIcon } from '../../cells/cell_kinds.ts';
import type { FieldOptionValues } from '../../core/fields/field_option_values.ts';
import type { FieldPlace } from '../../core/fields/save_field.ts';
import { openFieldTypePicker } from './field_type_picker.tsx';
import { fieldTypeDisplayName } from './field_types.ts';
import css from './fields.module.css';
import { PropertyNameField } from './property_name_field.tsx';
import { type ChangeField, typeSections } from './type_sections.tsx';

interface MobileFieldEditorProps {
  readonly values: FieldOptionValues;
  /** The stored field. Absent for one that is still to be made: its changes are reported letter by letter. */
  readonly place?: FieldPlace;
  /** The first field always holds text. */
  readonly isPrimary?: boolean;
  /** Whether somebody has given the name. */
  readonly isNamed?: boolean;
  readonly onChanged: ChangeField;
  /** What else can be done to the field. */
  readonly children?: ReactNode;
}

/** All that people set of a field: its name, its type, and the settings of that type. */
export function MobileFieldEditor(props: MobileFieldEditorProps) {
  const { values, place, isPrimary = false, isNamed = true, onChanged, children } = props;
  const Sections = typeSections[values.type];
  return (
    <div className={css.groups}>
      <PropertyNameField
        type={values.type}
        name={values.name}
        place={place}
        isReplaced={!isNamed}
        onChanged={(name) => onChanged({ name })}
      />
      {!isPrimary && (
        <>
          <PropertyTypeTile type={values.type} onChanged={(type) => void onChanged({ type })} />
          {Sections && <Sections values={values} place={place} onChanged={onChanged} />}
        </>
      )}
      {children}
    </div>
  );
}

function PropertyTypeTile({ type, onChanged }: { type: FieldType; onChanged: (type: FieldType) => void }) {
  const choose = () =>
    openFieldTypePicker(t('grid.field.editProperty'), (picked, close) => {
      onChanged(picked);
      close();
    });
  return (
    <OpeningTile
      title={t('grid.field.propertyType')}
      value={fieldTypeDisplayName(type)}
      valueIcon={fieldTypeIcon(type)}
      onTap={() => void choose()}
    />
  );
}
