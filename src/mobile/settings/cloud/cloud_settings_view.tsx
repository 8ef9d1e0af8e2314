import { useState } from 'react';
import { chooseOne } from '~/mobile/settings/choose_one.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { type AuthenticatorType, authenticatorTypes } from '~/user/cloud/authenticator_type.ts';
import { defaultCloudBaseUrl, readServer, type Server } from '~/user/cloud/cloud_settings.ts';
import { MobileSettingItem } from '../setting_group.tsx';
import { CloudSwitches } from './cloud_switches.tsx';
import { cloudTypeDisplayName } from './cloud_type_names.ts';
import { RestartSection } from './restart_section.tsx';
import { SelfHostCloudSection } from './self_host_cloud_section.tsx';
import { SupabaseCloudSection } from './supabase_cloud_section.tsx';

/** Servers whose address nobody types: the build's own, and a developer's machine. */
const fixedUrls: Partial<Record<AuthenticatorType, string>> = {
  velquistCloud: defaultCloudBaseUrl,
  velquistCloudDevelop: import.meta.env.DEV ? 'http://localhost:8000' : '',
};

/** What was entered last comes back, since nobody knows an anon key by heart. */
async function lastServer(type: AuthenticatorType): Promise<Server> {
  const url = fixedUrls[type];
  if (url !== undefined) return { type, url, anonKey: '' };
  const last = await readServer(type);
  // The address of the app's own cloud isn't that of a server of one's own.
  const isOwnCloud = type === 'velquistCloudSelfHost' && last.url === defaultCloudBaseUrl;
  return isOwnCloud ? { ...last, url: '' } : last;
}

const offeredTypes = authenticatorTypes.filter((type) => fixedUrls[type] !== '');

/** Shows what each server needs. Nothing that is chosen here counts before a restart is confirmed. */
export function CloudSettingsView({ current }: { current: Server }) {
  const [server, setServer] = useState(current);
  const { type } = server;
  const choose = async () => {
    const choices = offeredTypes.map((value) => ({ value, label: cloudTypeDisplayName(value) }));
    const chosen = await chooseOne(t('settings.menu.cloudServerType'), choices, type);
    if (chosen) setServer(chosen === current.type ? current : await lastServer(chosen));
  };
  return (
    <>
      <MobileSettingItem
        name={t('settings.menu.cloudServerType')}
        value={cloudTypeDisplayName(type)}
        onTap={() => void choose()}
      />
      {type === current.type && type !== 'local' && <CloudSwitches withEncryption={type === 'supabase'} />}
      <ServerSection key={type} initial={server} />
    </>
  );
}

function ServerSection({ initial }: { initial: Server }) {
  if (initial.type === 'supabase') return <SupabaseCloudSection initial={initial} />;
  if (initial.type === 'velquistCloudSelfHost') return <SelfHostCloudSection initial={initial} />;
  return <RestartSection showRestartHint check={() => initial} />;
}
