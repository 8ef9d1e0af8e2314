/*
 * Draws one button for each provider in a fixed table, and one for e-mail if the parent handles
 * it. A tap is remembered here and passed to the parent, which runs the sign-in and reports back
 * through `isOnTheWay`; the two together decide which button shows a progress ring.
 */
import { type ReactNode, useState } from 'react';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { byDayOrNight } from '~/ui_kit/theme/by_day_or_night.ts';
import { type TextKey, t } from '~/ui_kit/translations/index.ts';
import type { OAuthPlatform } from './auth_service.ts';
import css from './third_party_sign_in_buttons.module.css';

/**
 * The buttons appear in this order. The marks are made once, when the module loads, and shared by
 * all renders.
 */
const services: readonly [OAuthPlatform, TextKey, mark: ReactNode][] = [
  ['google', 'signIn.LogInWithGoogle', <SvgIcon key="mark" icon="40x/google_mark" size={24} keepColors />],
  ['github', 'signIn.LogInWithGithub', <SvgIcon key="mark" icon="login/github-mark" size={24} />],
  [
    'discord',
    'signIn.LogInWithDiscord',
    <SvgIcon key="mark" icon="40x/discord_mark_white" size={24} color={byDayOrNight('#5865f2', '#fff')} />,
  ],
];

interface ThirdPartySignInButtonsProps {
  onChosen: (platform: OAuthPlatform) => void;
  /** The sign-in with the chosen one is on its way. */
  isOnTheWay?: boolean;
  /** Only some clouds also know people by their address and a password. */
  onEmailChosen?: () => void;
}

/** Offers the accounts that people have elsewhere. */
export function ThirdPartySignInButtons({
  onChosen,
  isOnTheWay = false,
  onEmailChosen,
}: ThirdPartySignInButtonsProps) {
  // Stays set after a sign-in has ended, which doesn't show, as the ring also needs `isOnTheWay`.
  // After a tap on 'github', only that button changes its mark while the sign-in runs.
  const [chosen, setChosen] = useState<OAuthPlatform>();
  return (
    <div className={css.buttons}>
      {services.map(([platform, label, mark]) => (
        <SignInButton
          key={platform}
          label={t(label)}
          mark={isOnTheWay && platform === chosen ? <ProgressRing size={24} stroke={3} /> : mark}
          onTap={() => {
            // The parent says only that a sign-in is running, not with whom, so the choice is kept
            // here.
            setChosen(platform);
            onChosen(platform);
          }}
        />
      ))}
      {onEmailChosen && (
        <SignInButton
          label={t('signIn.withEmail')}
          mark={<SvgIcon icon="login/mail" size={24} />}
          onTap={onEmailChosen}
        />
      )}
    </div>
  );
}

/**
 * The ring and the marks are both 24 wide, so the label stays in place when one replaces the
 * other. Long translations may wrap onto as many lines as they need.
 */
const SignInButton = ({ label, mark, onTap }: { label: string; mark: ReactNode; onTap: () => void }) => (
  <TapArea className={css.button} onTap={onTap}>
    <span className={css.content}>
      {mark}
      <StyledText fontWeight={500} maxLines={Infinity}>
        {label}
      </StyledText>
    </span>
  </TapArea>
);
