/*
 * Asks a yes-or-no question in a dialog. ConfirmDialog only draws the message and reports taps,
 * and showConfirmDialog opens it and turns either tap into the value that closes the layer.
 */
import { OkCancelButtonRow } from '../elements/dialog_buttons.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import css from './dialog.module.css';
import { openDialog } from './open_dialog.tsx';

interface ConfirmDialogProps {
  message: string;
  onOk: () => void;
  onCancel: () => void;
}

export const ConfirmDialog = ({ message, onOk, onCancel }: ConfirmDialogProps) => (
  <div className={css.confirm}>
    <div className={css.message}>
      <StyledText as="p" fontSize={16} fontWeight={500} textAlign="center" maxLines={Infinity}>
        {message}
      </StyledText>
    </div>
    <OkCancelButtonRow size="big" alignment="space-around" onOkPressed={onOk} onCancelPressed={onCancel} />
  </div>
);

/** Asks with OK and Cancel. True only when the answer is OK. */
export async function showConfirmDialog(message: string): Promise<boolean> {
  const answer = await openDialog<boolean>(
    (close) => <ConfirmDialog message={message} onOk={() => close(true)} onCancel={() => close(false)} />,
    { label: message },
  );
  // Escape or a tap on the scrim closes without a value, so the answer can be undefined; the
  // comparison makes that a plain false.
  return answer === true;
}
