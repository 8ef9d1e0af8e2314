/*
 * Shows the rows about the app itself: the privacy policy and the terms, each left out when its
 * address is empty, and the version with the build number in brackets, a row without a tap
 * handler.
 */
import { services } from '~/base/services.ts';
import { appInfoKey } from '~/platform/app_info.ts';
import { openLink } from '~/platform/links.ts';
import { privacyPolicy, termsAndConditions } from '~/platform/maker_addresses.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileSettingGroup, MobileSettingItem } from './setting_group.tsx';

export function AboutGroup() {
  // Read without a subscription, unlike the stores of other groups, so a change to it wouldn't
  // draw this group again.
  const { version, buildNumber } = services.get(appInfoKey);
  return (
    <MobileSettingGroup title={t('settings.mobile.about')}>
      {privacyPolicy && (
        <MobileSettingItem
          name={t('settings.mobile.privacyPolicy')}
          onTap={() => void openLink(privacyPolicy)}
        />
      )}
      {termsAndConditions && (
        <MobileSettingItem
          name={t('settings.mobile.termsAndConditions')}
          onTap={() => void openLink(termsAndConditions)}
        />
      )}
      <MobileSettingItem name={t('settings.mobile.version')} value={`${version} (${buildNumber})`} />
    </MobileSettingGroup>
  );
}
