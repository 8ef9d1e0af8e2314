import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { t } from '~/ui_kit/translations/index.ts';

/** For guests who could sign in: an account has pages of its own, and theirs aren't lost. */
export const GuestPagesNote = () => (
  <StyledText
    as="p"
    fontSize={12}
    lineHeight={18}
    textAlign="center"
    color="var(--text-2)"
    maxLines={Infinity}
  >
    {t('signIn.guestPages', { button: t('signIn.loginStartWithAnonymous') })}
  </StyledText>
);
