/*
 * Offers a button that opens a URL cell's link. An empty cell, or text that isLinkAddress refuses,
 * gets no button. Grid cells and a property's cell on the row's page both use it, each placing it
 * in a container of its own.
 */
import { isLinkAddress, openLink } from '~/platform/links.ts';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useShownCell } from '../../core/use_database.ts';
import type { CellProps } from '../cell_kind.ts';

/** A click on a link's cell edits it, so something else has to open it. */
export function URLAccessories(cell: CellProps) {
  const link = useShownCell(cell, FieldType.URL)?.content;
  if (!link || !isLinkAddress(link)) return;
  return (
    <HoverIconButton
      icon={<SvgIcon icon="16x/url" size={16} color="var(--icon-2)" />}
      tooltipText={t('tooltip.urlLaunchAccessory')}
      width={24}
      fillColor="var(--page)"
      onPressed={() => void openLink(link)}
    />
  );
}
