/*
 * Lets one field be picked from a given list in a sheet with a Done button. The choice lives in
 * the sheet until Done hands it to close, which settles the promise that the caller waits for.
 * Which fields are offered is up to the caller.
 */
import { useState } from 'react';
import { AppBarDoneButton } from '~/ui_kit/app_bar/app_bar_buttons.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { BottomSheetHeader } from '~/ui_kit/sheet/bottom_sheet.tsx';
import { openSheet, tallSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { fieldTypeIcon } from '../../cells/cell_kinds.ts';
import type { FieldInfo } from '../../core/fields/field_info.ts';

interface FieldPickerSheetProps {
  readonly title: string;
  readonly fields: readonly FieldInfo[];
  /**
   * If none of the fields has this id, no tile is marked, and Done without a tap still answers
   * with it.
   */
  readonly selectedId: string;
}

function FieldPickerSheet({
  title,
  fields,
  selectedId: before,
  close,
}: FieldPickerSheetProps & { close: (fieldId: string) => void }) {
  // Starts from the earlier choice, so Done without a tap returns the same id, and callers should
  // compare before they store it.
  const [selectedId, select] = useState(before);
  return (
    <>
      <BottomSheetHeader title={title} withBackButton>
        <AppBarDoneButton onTap={() => close(selectedId)} />
      </BottomSheetHeader>
      <ChoiceGroup label={title}>
        {fields.map(({ field: { id, name, fieldType } }, index) => (
          <NuvexOptionTile.Checkbox
            key={id}
            title={name}
            showTopBorder={index === 0}
            leading={<SvgIcon icon={fieldTypeIcon(fieldType)} size={20} />}
            isSelected={id === selectedId}
            onTap={() => select(id)}
          />
        ))}
      </ChoiceGroup>
    </>
  );
}

/** Lets people choose one of these fields. Answers with its id once they are done. */
export const chooseField = (props: FieldPickerSheetProps): Promise<string | undefined> =>
  openSheet<string>((close) => <FieldPickerSheet {...props} close={close} />, {
    title: props.title,
    ...tallSheet,
  });
