/*
 * Lets somebody rename, recolor or delete one option in a sheet. openOptionSheet opens the page
 * with the option as it was then, and the page looks up its present state in the field by id. The
 * name field, the color grid and the delete tile all go through useOptionEdits, which calls back
 * here to send the change to the core. Closing is left to the function that openSheet hands in.
 */
import { longestShortText } from '~/base/short_text.ts';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { OptionTileBox } from '~/ui_kit/option_tile/option_tile_box.tsx';
import { SelectOptionColorGrid } from '~/ui_kit/pickers/select_option_color_grid.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import type { CellProps } from '../cell_kind.ts';
import sheetCss from '../editor_sheet.module.css';
import { editorSheet } from '../editor_sheet.ts';
import { deleteOption, updateOption } from './change_options.ts';
import css from './mobile_option_edit_page.module.css';
import { useOptionEdits } from './use_option_edits.ts';
import { useOptions } from './use_options.ts';

interface OptionSheetProps {
  readonly cell: CellProps;
  /**
   * As it was when the sheet opened. Its id must stay the same, since the page finds the stored
   * option by it.
   */
  readonly option: SelectOptionPB;
  /**
   * Stands at the top of the sheet. The sheet's label is the option's name instead, in place of
   * the field's name and title that editorSheet would put there.
   */
  readonly title: string;
}

/** Changes an option of the field, for all cells that have chosen it. */
function MobileOptionEditPage({ cell, option: opened, close }: OptionSheetProps & { close: () => void }) {
  const { viewId } = cell.database;
  // Looked up whenever the page is drawn, so a new name or color that has reached the field shows
  // here.
  const stored = useOptions(cell).find(({ id }) => id === opened.id);
  // If the option is gone from the field, the page goes on showing what it was opened with.
  const option = stored ?? opened;
  const { rename, recolor, remove } = useOptionEdits(option, {
    // Nothing is sent for an option that the field no longer has, as the request behind
    // updateOption may also insert one.
    onUpdated: (changed) => (stored ? updateOption(cell, changed) : undefined),
    onDeleted: () => {
      // The sheet closes without waiting for the core's answer.
      void deleteOption(cell, option);
      close();
    },
    isStored: true,
  });

  return (
    <div className={sheetCss.body}>
      <OptionTileBox showTopBorder={false}>
        <DraftTextField
          className={css.name}
          aria-label={t('grid.field.name')}
          text={option.name}
          place={{ kind: 'optionName', viewId, fieldId: cell.field.field.id, optionId: option.id }}
          maxLength={longestShortText}
          onSave={rename}
          onSubmitted={() => (document.activeElement as HTMLElement | null)?.blur()}
        />
      </OptionTileBox>
      <div className={css.delete}>
        <NuvexOptionTile.Text
          title={t('button.delete')}
          textColor="var(--danger)"
          leading={<SvgIcon icon="16x/m_delete" size={20} color="var(--danger)" />}
          onTap={() => void remove()}
        />
      </div>
      <StyledText as="h3" fontSize={13} className={css.title}>
        {t('grid.selectOption.colorPanelTitle')}
      </StyledText>
      <div className={css.colors}>
        <SelectOptionColorGrid selectedColor={option.color} onSelected={recolor} />
      </div>
    </div>
  );
}

/** It comes to lie on the sheet with the options, which is there again when this one closes. */
export const openOptionSheet = (props: OptionSheetProps): Promise<void> =>
  openSheet((close) => <MobileOptionEditPage {...props} close={close} />, {
    ...editorSheet(props.title, props.cell),
    label: props.option.name,
    withBackButton: true,
    backgroundColor: 'var(--sheet)',
    backdropColor: 'transparent',
  });
