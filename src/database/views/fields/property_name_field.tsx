/*
 * Puts the icon and colour of a field's type before its name, and decides what an emptied name
 * becomes. With a place, an empty name is reported as the type's own, such as "Numbers" for a
 * number field. Without one it is passed on empty, since it is reported letter by letter and
 * people must be able to clear it while typing.
 */
import type { SaveDraft } from '~/ui_kit/draft_text_field/draft.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { FieldType } from '~proto/field_pb.ts';
import { fieldTypeIcon } from '../../cells/cell_kinds.ts';
import type { FieldPlace } from '../../core/fields/save_field.ts';
import { fieldTypeColor, unnamedFieldName } from './field_types.ts';
import css from './fields.module.css';
import { NameTile } from './name_tile.tsx';

interface PropertyNameFieldProps {
  readonly type: FieldType;
  readonly name: string;
  readonly place: FieldPlace | undefined;
  readonly onChanged: SaveDraft;
  readonly isReplaced?: boolean;
  /**
   * When left out, NameInput's default puts the keyboard away.
   */
  readonly onSubmitted?: () => void;
}

/** The name of a field behind the icon of its type. A stored one that is left empty gets that of its type. */
export const PropertyNameField = ({ type, place, onChanged, ...name }: PropertyNameFieldProps) => (
  <NameTile
    {...name}
    onChanged={(name) => onChanged(name || !place ? name : unnamedFieldName(type))}
    label={t('grid.field.name')}
    place={place && { kind: 'fieldName', ...place }}
    leading={
      <span className={css.typeMark} style={{ background: fieldTypeColor(type) }}>
        <SvgIcon icon={fieldTypeIcon(type)} size={22} />
      </span>
    }
  />
);
