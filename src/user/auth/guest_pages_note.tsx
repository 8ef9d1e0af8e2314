import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { t } from '~/ui_kit/translations/index.ts';

const button = () => t('signIn.loginStartWithAnonymous');

/** Tells people who have signed in where a guest's pages are. They don't see the button that leads there. */
export const guestPagesStay = (): string => t('signIn.guestPagesStay', { button: button() });

/** For guests who could sign in: an account has pages of its own, and theirs aren't lost. */
export const GuestPagesNote = ({
  text = t('signIn.guestPages', { button: button() }),
}: {
  text?: string;
}) => (
  <StyledText
    as="p"
    fontSize={12}
    lineHeight={18}
    textAlign="center"
    color="var(--text-2)"
    maxLines={Infinity}
  >
    {text}
  </StyledText>
);
