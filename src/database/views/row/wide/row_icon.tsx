/*
 * Draws a row's icon and the button that adds or removes it, and writes each change through the
 * UpdateRowMeta command. No icon is kept here: a tap sends the command, and what is drawn follows
 * from the `rowMeta` that the next `row` brings.
 */
import { useRef } from 'react';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { EmojiPickerView } from '~/ui_kit/emoji/emoji_picker_view.tsx';
import { EmojiText } from '~/ui_kit/emoji/emoji_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import css from './wide_row.module.css';

interface RowIconProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
}

/** The row's icon before its name and, above them, the button that gives it one or takes it away. */
export function RowIcon({ database, row }: RowIconProps) {
  const { icon } = row.rowMeta;
  const button = useRef<HTMLButtonElement>(null);
  // The promise is dropped, so callers go on without waiting for the command.
  const setIcon = (iconUrl: string) =>
    void runCommand(send('UpdateRowMeta', { viewId: database.viewId, id: row.rowId, iconUrl }));
  // Both the button and the icon itself lead here. The popover hangs on the button's parent, which
  // works from either because the button is drawn with and without an icon.
  const choose = () => {
    const popover = openPopover({
      // Below the name.
      target: button.current!.parentElement!,
      offset: { x: 38, y: -8 },
      label: t('document.plugins.cover.addIcon'),
      surface: { inlineSize: 380, blockSize: 300, padding: 4 },
      draw: () => (
        <EmojiPickerView
          emojisPerLine={9}
          autoFocus
          onSelected={(_, emoji) => {
            // Closed without a result, because the emoji goes straight to `setIcon`. A popover
            // that is left in another way therefore changes nothing.
            void popover.close();
            setIcon(emoji);
          }}
        />
      ),
    });
  };
  return (
    <>
      <TapArea ref={button} className={css.iconButton} onTap={icon ? () => setIcon('') : choose}>
        <SvgIcon icon="16x/emoji" size={16} color="var(--icon-2)" />
        <StyledText fontSize={13}>
          {t(icon ? 'document.plugins.cover.removeIcon' : 'document.plugins.cover.addIcon')}
        </StyledText>
      </TapArea>
      {icon && (
        <TapArea className={css.icon} label={`${t('titleBar.pageIcon')} ${icon}`} onTap={choose}>
          <EmojiText emoji={icon} size={30} />
        </TapArea>
      )}
    </>
  );
}
