/*
 * Draws the avatar, the app's name, a line about who is signed in, and the button that opens the
 * settings. The profile comes from `useSignedIn`. The header keeps no copy of it: a picked avatar
 * goes to the user profile service as an update of `iconUrl` alone.
 */
import { services } from '~/base/services.ts';
import { shorten } from '~/base/short_text.ts';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { push } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { shownEmail } from '~/user/shown_email.ts';
import { userProfileKey } from '~/user/user_profile.ts';
import { useSignedIn } from '../shell/signed_in.tsx';
import css from './home.module.css';
import { UserAvatar } from './user_avatar.tsx';

/** Who is signed in, and the way to the settings. */
export function MobileHomeHeader() {
  const { userProfile: profile } = useSignedIn();
  // The line below the app's name is the email, or the profile's name when `shownEmail` gives
  // nothing. `||` lets an empty text fall through to the name too, which `??` would not.
  return (
    <header className={css.header}>
      <UserAvatar
        icon={shorten(profile.iconUrl)}
        onPicked={(iconUrl) => void services.get(userProfileKey).update({ iconUrl })}
      />
      <div className={css.person}>
        <StyledText
          as="h1"
          fontSize={18}
          lineHeight={26}
          fontWeight={500}
          overflow="ellipsis"
          color="var(--text-strong)"
        >
          {t('appName')}
        </StyledText>
        <StyledText fontSize={12} lineHeight={16} overflow="ellipsis" color="var(--text-2)">
          {shorten(shownEmail(profile) || profile.name)}
        </StyledText>
      </div>
      <HoverIconButton
        icon={<SvgIcon icon="24x/m_setting" />}
        tooltipText={t('settings.title')}
        width={28}
        onPressed={() => push('/settings')}
      />
    </header>
  );
}
