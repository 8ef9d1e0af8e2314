import { StyledText } from '../elements/styled_text.tsx';
import { TapArea } from '../elements/tap_area.tsx';
import { currentStack } from '../stack/current_stack.ts';
import type { PageStack } from '../stack/page_stack.ts';
import { t } from '../translations/index.ts';
import css from './dialog.module.css';
import { openDialog } from './open_dialog.tsx';

interface MobileConfirmDialogProps {
  title?: string;
  caption: string;
  /** "OK" when left out. */
  confirmLabel?: string;
  /** Any CSS colour: var(--danger) for what can't be undone. */
  confirmColor?: string;
  cancelLabel?: string;
}

export const MobileConfirmDialog = ({
  title,
  caption,
  confirmLabel = t('button.ok'),
  confirmColor = 'var(--accent-text)',
  cancelLabel = t('button.cancel'),
  onAnswer,
}: MobileConfirmDialogProps & { onAnswer: (isConfirmed: boolean) => void }) => (
  <div className={css.mobile}>
    <div className={css.words}>
      {title && (
        <StyledText as="h2" fontSize={16} fontWeight={600} color="var(--text-strong)" maxLines={6}>
          {title}
        </StyledText>
      )}
      <StyledText
        as="p"
        lineHeight={20}
        maxLines={Infinity}
        color={title ? 'var(--text-2)' : 'var(--text-strong)'}
      >
        {caption}
      </StyledText>
    </div>
    <TapArea className={css.choice} onTap={() => onAnswer(true)}>
      <StyledText fontSize={15} fontWeight={600} color={confirmColor} maxLines={Infinity}>
        {confirmLabel}
      </StyledText>
    </TapArea>
    <TapArea className={css.choice} onTap={() => onAnswer(false)}>
      <StyledText fontSize={15} maxLines={Infinity}>
        {cancelLabel}
      </StyledText>
    </TapArea>
  </div>
);

/** The open questions by their words, with the page stack that shows them. */
const asked = new Map<string, PageStack>();

/**
 * Asks before something that matters, and says what it will do. True only when the person confirms. The same question
 * isn't asked twice at once, as by a second tap while the first one still looks up what to ask.
 */
export async function showMobileConfirmDialog(question: MobileConfirmDialogProps | string): Promise<boolean> {
  const dialog = typeof question === 'string' ? { caption: question } : question;
  const label = [dialog.title, dialog.caption].filter(Boolean).join(' ');
  const stack = currentStack();
  if (asked.get(label) === stack) return false;
  asked.set(label, stack);
  const answer = await openDialog<boolean>((close) => <MobileConfirmDialog {...dialog} onAnswer={close} />, {
    label,
  });
  asked.delete(label);
  return answer === true;
}
