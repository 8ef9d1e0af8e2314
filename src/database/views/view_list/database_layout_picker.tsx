/*
 * Offers the registered page layouts that show a table as one group of checkable tiles, and marks
 * the one given as selected. It keeps no choice of its own: a tap hands the tile's layout to the
 * caller, who stores it and passes it back in.
 */
import { services } from '~/base/services.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { pageKindOf, showsTable } from '~/workspace/pages/page_kinds.ts';
import { pageTypesKey } from '~/workspace/pages/page_types.tsx';
import type { ViewLayoutPB } from '~proto/folder_pb.ts';

interface DatabaseLayoutPickerProps {
  readonly selected: ViewLayoutPB;
  /**
   * Runs on a tap on the selected tile too, so the caller has to compare if it wants to leave out
   * needless changes.
   */
  readonly onChanged: (layout: ViewLayoutPB) => void;
}

/** The ways in which a table can be shown. */
export const DatabaseLayoutPicker = ({ selected, onChanged }: DatabaseLayoutPickerProps) => (
  <ChoiceGroup label={t('grid.settings.databaseLayout')}>
    {services
      .get(pageTypesKey)
      .layouts.filter((layout) => showsTable({ layout }))
      .map((layout, index) => {
        const { name, icon } = pageKindOf({ layout });
        return (
          <NuvexOptionTile.Checkbox
            key={layout}
            title={t(name)}
            showTopBorder={index === 0}
            leading={<SvgIcon icon={icon} size={20} />}
            isSelected={layout === selected}
            onTap={() => onChanged(layout)}
          />
        );
      })}
  </ChoiceGroup>
);
