import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { viewLayoutIcon } from '~/workspace/views/view_layout.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';

const layouts = [
  [ViewLayoutPB.Document, 'document.menuName'],
  [ViewLayoutPB.Grid, 'grid.menuName'],
  [ViewLayoutPB.Board, 'board.menuName'],
  [ViewLayoutPB.Calendar, 'calendar.menuName'],
] as const;

/** The kinds of page that can be made. */
export const AddNewViewSheetBody = ({ onSelected }: { onSelected: (layout: ViewLayoutPB) => void }) =>
  layouts.map(([layout, name]) => (
    <NuvexOptionTile.Text
      key={layout}
      title={t(name)}
      showTopBorder={false}
      leading={<SvgIcon icon={viewLayoutIcon(layout)} size={20} />}
      onTap={() => onSelected(layout)}
    />
  ));

/** Asks what kind of page to make inside the page of this name. */
export const chooseLayout = (parentName: string): Promise<ViewLayoutPB | undefined> =>
  openSheet<ViewLayoutPB>((close) => <AddNewViewSheetBody onSelected={close} />, {
    title: parentName,
    withDragHandle: true,
    withHeader: true,
    withCloseButton: true,
  });
