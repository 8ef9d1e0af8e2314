/*
 * Lists one tile for each layout registered under `pageTypesKey` and hands the tapped layout back
 * to whoever opened the sheet. The sheet's `close` is passed down as `onSelected`, so a single tap
 * both chooses and closes. Callers await the result and must allow for `undefined`, which means
 * that nothing was chosen.
 */
import { services } from '~/base/services.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { useShownAboveSheet } from '~/ui_kit/sheet/show_above_sheet.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { pageKindOf } from '~/workspace/pages/page_kinds.ts';
import { pageTypesKey } from '~/workspace/pages/page_types.tsx';
import type { ViewLayoutPB } from '~proto/folder_pb.ts';
import { showChosenRow } from './show_chosen_row.ts';

/** The kinds of page that can be made. */
function AddNewViewSheetBody({ onSelected }: { onSelected: (layout: ViewLayoutPB) => void }) {
  // Finds the row by its `data-chosen` mark, so the caller has to mark the row before it opens
  // this sheet.
  useShownAboveSheet(showChosenRow);
  return services.get(pageTypesKey).layouts.map((layout) => {
    const { name, icon } = pageKindOf({ layout });
    return (
      <NuvexOptionTile.Text
        key={layout}
        title={t(name)}
        showTopBorder={false}
        leading={<SvgIcon icon={icon} size={20} />}
        onTap={() => onSelected(layout)}
      />
    );
  });
}

/** Asks what kind of page to make inside the page of this name. */
export const chooseLayout = (parentName: string): Promise<ViewLayoutPB | undefined> =>
  openSheet<ViewLayoutPB>((close) => <AddNewViewSheetBody onSelected={close} />, {
    title: t('pageTree.newPageIn', { name: parentName }),
    withDragHandle: true,
    withHeader: true,
    withCloseButton: true,
  });
