import type { ReactNode } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { byDayOrNight } from '~/ui_kit/theme/by_day_or_night.ts';
import { type TextKey, t } from '~/ui_kit/translations/index.ts';
import type { OAuthPlatform } from './auth_service.ts';
import css from './third_party_sign_in_buttons.module.css';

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
  /** Only some clouds also know people by their address and a password. */
  onEmailChosen?: () => void;
}

/** Offers the accounts that people have elsewhere. */
export const ThirdPartySignInButtons = ({ onChosen, onEmailChosen }: ThirdPartySignInButtonsProps) => (
  <div className={css.buttons}>
    {services.map(([platform, label, mark]) => (
      <SignInButton key={platform} label={t(label)} mark={mark} onTap={() => onChosen(platform)} />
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
