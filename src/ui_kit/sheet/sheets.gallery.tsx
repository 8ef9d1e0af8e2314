/*
 * Draws a sheet and a confirm dialog as samples for the gallery. Both are rendered straight into a
 * PreviewLayer of fixed height instead of being opened through openSheet, so no promise waits for
 * their answer.
 */
import { DialogFrame } from '../dialog/dialog_frame.tsx';
import { MobileConfirmDialog } from '../dialog/mobile_confirm_dialog.tsx';
import { Sample } from '../gallery/sample.tsx';
import { NuvexOptionTile } from '../option_tile/nuvex_option_tile.tsx';
import { PreviewLayer } from '../stack/preview_layer.tsx';
import { BottomSheet } from './bottom_sheet.tsx';

/**
 * Serves all callbacks here. The samples keep no state, so a tap doesn't change which option is
 * selected, and dismissing leaves the sample in place.
 */
const nothing = () => {};

/**
 * The two tiles differ in isSelected, to show both looks of an option.
 */
export default function Sheets() {
  return (
    <>
      <Sample name="openSheet, with handle, header, close and done">
        <PreviewLayer height={280}>
          <BottomSheet
            title="Reminder"
            withDragHandle
            withHeader
            withCloseButton
            withDoneButton
            onDismiss={nothing}
          >
            <NuvexOptionTile.Checkbox title="At the time" isSelected onTap={nothing} showTopBorder={false} />
            <NuvexOptionTile.Checkbox
              title="5 mins before"
              isSelected={false}
              onTap={nothing}
              showTopBorder={false}
            />
          </BottomSheet>
        </PreviewLayer>
      </Sample>
      <Sample name="showMobileConfirmDialog">
        <PreviewLayer height={260}>
          <DialogFrame onDismiss={nothing}>
            <MobileConfirmDialog
              title="Delete all pages?"
              caption="They will be gone for good."
              confirmLabel="Delete all"
              confirmColor="var(--danger)"
              onAnswer={nothing}
            />
          </DialogFrame>
        </PreviewLayer>
      </Sample>
    </>
  );
}
