/*
 * Builds the buttons that close or confirm a dialog. Both text buttons are a `TapArea` around a
 * label and differ in their style class; `OkCancelButtonRow` puts them side by side and passes one
 * size to both.
 */
import { t } from '../translations/index.ts';
import { classes } from './classes.ts';
import css from './dialog_buttons.module.css';
import { StyledText } from './styled_text.tsx';
import { TapArea } from './tap_area.tsx';

type DialogButtonSize = 'small' | 'normal' | 'big';

interface DialogButtonProps {
  label: string;
  /**
   * Left out, the button is still drawn, but disabled.
   */
  onPressed?: (() => void) | undefined;
  /**
   * Also the name of the class looked up in the stylesheet, so a new size needs a class there.
   */
  size?: DialogButtonSize;
}

/** What a dialog is about. */
export function PrimaryTextButton({ label, onPressed, size = 'normal' }: DialogButtonProps) {
  return (
    <TapArea onTap={onPressed} disabled={!onPressed} className={classes(css.button, css.primary, css[size])}>
      <StyledText maxLines={Infinity}>{label}</StyledText>
    </TapArea>
  );
}

/** The way out of it. */
export function SecondaryTextButton({
  label,
  onPressed,
  size = 'normal',
  borderColor,
}: DialogButtonProps & { borderColor?: string }) {
  // Without `borderColor` the inline style sets nothing, and the stylesheet decides.
  return (
    <TapArea
      onTap={onPressed}
      disabled={!onPressed}
      className={classes(css.button, css.secondary, css[size])}
      style={{ borderColor }}
    >
      <StyledText maxLines={Infinity}>{label}</StyledText>
    </TapArea>
  );
}

interface OkCancelButtonRowProps {
  onOkPressed: () => void;
  /** Without it there is no cancel button. */
  onCancelPressed?: (() => void) | undefined;
  okTitle?: string;
  cancelTitle?: string;
  alignment?: 'space-around' | 'end';
  size?: DialogButtonSize;
}

/**
 * The default titles are looked up at each render, not once on loading, and only where the caller
 * gives none.
 */
export function OkCancelButtonRow({
  onOkPressed,
  onCancelPressed,
  okTitle = t('button.ok'),
  cancelTitle = t('button.cancel'),
  alignment = 'end',
  size = 'normal',
}: OkCancelButtonRowProps) {
  // Cancel stands first in the document, so the Tab key reaches it before OK.
  return (
    <div className={css.okCancel} style={{ justifyContent: alignment }}>
      {onCancelPressed && <SecondaryTextButton label={cancelTitle} onPressed={onCancelPressed} size={size} />}
      <PrimaryTextButton label={okTitle} onPressed={onOkPressed} size={size} />
    </div>
  );
}
