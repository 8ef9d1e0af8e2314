/*
 * Opens a sheet with one checkbox tile for each choice and promises the picked value. A tap on a
 * tile closes the sheet with that tile's value; callers take undefined to mean that nothing was
 * chosen.
 */
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';

interface Choice<Value> {
  /**
   * Compared by `===` to find the selected tile, so an object would have to be the very same one.
   */
  readonly value: Value;
  /**
   * Also the React key of the tile, so two choices must not share a label.
   */
  readonly label: string;
  readonly icon?: IconName;
}

/** Asks which of a few it shall be, in a sheet. */
export const chooseOne = <Value,>(
  title: string,
  choices: readonly Choice<Value>[],
  chosen: Value,
): Promise<Value | undefined> =>
  openSheet<Value>(
    (close) => (
      <ChoiceGroup label={title}>
        {choices.map(({ value, label, icon }, index) => (
          <NuvexOptionTile.Checkbox
            key={label}
            title={label}
            leading={icon && <SvgIcon icon={icon} size={20} />}
            isSelected={value === chosen}
            showTopBorder={index === 0}
            onTap={() => close(value)}
          />
        ))}
      </ChoiceGroup>
    ),
    {
      title,
      withDragHandle: true,
      withHeader: true,
      withCloseButton: true,
      withDivider: false,
      padding: '0 0 32px',
    },
  );
