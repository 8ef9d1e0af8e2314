import type { ReactNode } from 'react';
import { StyledText } from '../elements/styled_text.tsx';
import { TapArea } from '../elements/tap_area.tsx';
import { t } from '../translations/index.ts';
import css from './dialog.module.css';
import { openDialog } from './open_dialog.tsx';

interface MobileConfirmDialog {
  title?: string;
  caption: ReactNode;
  confirmLabel: string;
  /** Any CSS colour: var(--danger) for what can't be undone. */
  confirmColor?: string;
  cancelLabel?: string;
}

/** Asks before something that matters, and says what it will do. True only when the person confirms. */
export async function showMobileConfirmDialog({
  title,
  caption,
  confirmLabel,
  confirmColor = 'var(--accent-text)',
  cancelLabel = t('button.cancel'),
}: MobileConfirmDialog): Promise<boolean> {
  const answer = await openDialog<boolean>(
    (close) => (
      <div className={css.mobile}>
        <div className={css.words}>
          {title && (
            <StyledText as="h2" fontSize={16} fontWeight={600} color="var(--text-strong)" maxLines={3}>
              {title}
            </StyledText>
          )}
          <StyledText as="p" lineHeight={20} maxLines={Infinity} color="var(--text-2)">
            {caption}
          </StyledText>
        </div>
        <TapArea className={css.choice} onTap={() => close(true)}>
          <StyledText fontSize={15} fontWeight={600} color={confirmColor}>
            {confirmLabel}
          </StyledText>
        </TapArea>
        <TapArea className={css.choice} onTap={() => close(false)}>
          <StyledText fontSize={15}>{cancelLabel}</StyledText>
        </TapArea>
      </div>
    ),
    { label: title ?? confirmLabel },
  );
  return answer === true;
}
