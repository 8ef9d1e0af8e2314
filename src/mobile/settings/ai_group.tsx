/*
 * Shows a row for each entry of `aiKeys`, telling whether the user's profile holds a value under
 * its name but not the value itself. A tap hands the entry to editAIKey.
 */
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { aiKeys, editAIKey } from '~/document/ai/ai_keys.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { userProfileKey } from '~/user/user_profile.ts';
import { MobileSettingGroup, MobileSettingItem } from './setting_group.tsx';

/** The keys for an AI, where the build names its server. */
export function AIGroup() {
  // Stands before the early return, as hooks must run in every render. While there is no profile,
  // the rows have an empty value.
  const user = useStore(services.get(userProfileKey));
  if (aiKeys.length === 0) return null;
  return (
    <MobileSettingGroup title={t('document.ai.title')}>
      {aiKeys.map((key) => (
        <MobileSettingItem
          key={key.name}
          name={t(key.label)}
          value={user?.[key.name] ? t('document.ai.keyStored') : ''}
          onTap={() => void editAIKey(key)}
        />
      ))}
    </MobileSettingGroup>
  );
}
