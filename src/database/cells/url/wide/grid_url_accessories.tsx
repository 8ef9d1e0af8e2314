import { writeClipboard } from '~/platform/clipboard.ts';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useShownCell } from '../../../core/use_database.ts';
import type { CellProps } from '../../cell_kind.ts';
import { URLAccessories } from '../../wide/url_accessories.tsx';
import css from './grid_url_accessories.module.css';

/** What can be done with a grid's link besides writing it. It comes with the pointer, and with the focus. */
export function GridURLAccessories(cell: CellProps) {
  const text = useShownCell(cell, FieldType.URL)?.content;
  if (!text) return;
  const copy = async () => {
    if (await writeClipboard({ text })) showMessage(t('grid.row.copyProperty'));
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps what is for its buttons from the cell around them
    <div
      className={css.accessories}
      onClick={(event) => {
        event.stopPropagation();
        // The next keys are for the cell: an arrow leads on, and what was copied can be pasted there.
        event.currentTarget.closest('td')?.focus({ preventScroll: true });
      }}
      onKeyDown={(event) => event.key === 'Enter' && event.stopPropagation()}
    >
      <URLAccessories {...cell} />
      <HoverIconButton
        icon={<SvgIcon icon="16x/copy" size={16} color="var(--icon-2)" />}
        tooltipText={t('tooltip.urlCopyAccessory')}
        width={24}
        fillColor="var(--page)"
        onPressed={() => void copy()}
      />
    </div>
  );
}
