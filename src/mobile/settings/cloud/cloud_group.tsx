/*
 * Shows one row with the type of the server in use, which leads to the page for changing it.
 */
import { useLoading } from '~/base/react.ts';
import { push } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { readServer } from '~/user/cloud/cloud_settings.ts';
import { MobileSettingGroup, MobileSettingItem } from '../setting_group.tsx';
import { cloudTypeDisplayName } from './cloud_type_names.ts';

/** Who keeps the person's pages. */
export function CloudGroup() {
  // Undefined until the server has been read. The row is there from the start and only its value
  // comes later.
  const [server] = useLoading(readServer);
  return (
    <MobileSettingGroup title={t('settings.menu.cloudSettings')}>
      <MobileSettingItem
        name={t('settings.menu.cloudServerType')}
        value={server && cloudTypeDisplayName(server.type)}
        onTap={() => push('/VelquistCloudPage')}
      />
    </MobileSettingGroup>
  );
}
