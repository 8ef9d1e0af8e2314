import { useEffect } from 'react';
import { isPackaged } from '~/platform/packaged.ts';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { dismissShownMessage } from '~/ui_kit/message_bar/messages.ts';
import { useBackEnds } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import css from './signing_in_view.module.css';

/** Shown while a sign-in runs, which may be in the browser; going back gives it up. */
export function SigningInView({ onCancel }: { onCancel: () => void }) {
  // In a browser, what comes next would have to wait for a step back in the history.
  useBackEnds(isPackaged(), onCancel);
  // Why the last try failed is no news any more, and it would hide the way back.
  useEffect(() => dismissShownMessage('top'), []);
  return (
    <main className={css.view}>
      <NuvexAppBar title="" onTapLeading={onCancel} showDivider={false} />
      <div className={css.middle}>
        <StyledText maxLines={2} textAlign="center">
          {t('signIn.signingInText')}
        </StyledText>
        <ProgressRing />
      </div>
    </main>
  );
}
