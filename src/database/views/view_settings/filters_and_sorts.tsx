/*
 * Lists the fields by which a view is filtered and sorted, in two groups of rows without actions.
 * Filters and sorts come from the database's store, each already paired with its field, and are
 * brought into one common shape. One component then draws both groups, taking name and icon from
 * the field.
 */
import { useStore } from '~/base/react.ts';
import { VerticalSpace } from '~/ui_kit/elements/spaces.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { SortConditionPB } from '~proto/filter_sort_group_pb.ts';
import { fieldTypeIcon } from '../../cells/cell_kinds.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { FieldInfo } from '../../core/fields/field_info.ts';
import { Captioned } from '../fields/captioned.tsx';

/**
 * By which fields the core chooses a view's rows and orders them. It only tells: there is no request that would change
 * it, and what a filter looks for, only the core can read.
 */
export function FiltersAndSorts({ database }: { database: DatabaseController }) {
  const filters = useStore(database, ({ filters }) => filters);
  // Just the descending condition is told as such; any other value reads as ascending.
  const sorts = useStore(database, ({ sorts }) => sorts);
  return (
    <>
      <ToldFields
        title={t('grid.settings.filter')}
        told={filters.map(({ filter: { id }, fieldInfo }) => ({ id, fieldInfo }))}
      />
      <ToldFields
        title={t('grid.settings.sort')}
        told={sorts.map(({ sort: { id, condition }, fieldInfo }) => ({
          id,
          fieldInfo,
          value: t(condition === SortConditionPB.Descending ? 'grid.sort.descending' : 'grid.sort.ascending'),
        }))}
      />
    </>
  );
}

interface ToldFieldsProps {
  readonly title: string;
  /**
   * The id is that of the filter or sort, not of the field, so it stays a distinct key when a
   * field occurs twice. Sorts give a value, their direction; filters give none, and their rows end
   * with the name.
   */
  readonly told: readonly { readonly id: string; readonly fieldInfo: FieldInfo; readonly value?: string }[];
}

/**
 * For an empty list this is false, which React draws as nothing, so the space and the title go as
 * well.
 */
const ToldFields = ({ title, told }: ToldFieldsProps) =>
  told.length > 0 && (
    <>
      <VerticalSpace height={20} />
      <Captioned title={title}>
        {told.map(({ id, fieldInfo: { field }, value }, index) => (
          <NuvexOptionTile.Text
            key={id}
            title={field.name}
            showTopBorder={index === 0}
            leading={<SvgIcon icon={fieldTypeIcon(field.fieldType)} size={20} />}
            trailing={
              value && (
                <StyledText fontSize={16} color="var(--text-2)">
                  {value}
                </StyledText>
              )
            }
          />
        ))}
      </Captioned>
    </>
  );
