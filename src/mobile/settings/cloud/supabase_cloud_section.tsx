/*
 * Edits the address and the anon key as parts of one Server and lets RestartSection have it when
 * both pass. The fields get only their initial texts from here; what is typed comes back through
 * change.
 */
import { useState } from 'react';
import { supabaseGuide } from '~/platform/maker_addresses.ts';
import { validateCloudURL } from '~/settings/cloud/validate_cloud_url.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { Server } from '~/user/cloud/cloud_settings.ts';
import { CloudURLField } from './cloud_url_field.tsx';
import { GuideLink } from './guide_link.tsx';
import { RestartSection } from './restart_section.tsx';

/** For a project with Supabase, which is known by its address and its anon key. */
export function SupabaseCloudSection({ initial }: { initial: Server }) {
  const [server, setServer] = useState(initial);
  const [errors, setErrors] = useState({ url: '', anonKey: '' });
  // Makes the handler for one field: change('anonKey')(' abc ') stores 'abc' and clears the error
  // of the key, while the address and its error stay as they are.
  const change = (name: 'url' | 'anonKey') => (text: string) => {
    setServer((server) => ({ ...server, [name]: text.trim() }));
    setErrors((errors) => ({ ...errors, [name]: '' }));
  };
  // Reports one problem at a time, the address first: with a bad address and an empty key only the
  // address gets an error. The key merely has to be non-empty. A branch that sets errors returns
  // undefined, and the restart ends there.
  const check = (): Server | undefined => {
    const url = validateCloudURL(server.url, t('settings.menu.cloudSupabaseUrlCanNotBeEmpty'));
    if (url.kind === 'failure') setErrors({ url: url.failure, anonKey: '' });
    else if (server.anonKey) return { ...server, url: url.value };
    else setErrors({ url: '', anonKey: t('settings.menu.cloudSupabaseAnonKeyCanNotBeEmpty') });
  };
  return (
    <>
      <GuideLink address={supabaseGuide} />
      <CloudURLField
        title={t('settings.menu.cloudSupabaseUrl')}
        initialText={initial.url}
        errorText={errors.url}
        onChanged={change('url')}
      />
      <CloudURLField
        title={t('settings.menu.cloudSupabaseAnonKey')}
        hintText=""
        initialText={initial.anonKey}
        errorText={errors.anonKey}
        onChanged={change('anonKey')}
      />
      <RestartSection showRestartHint={!!server.url && !!server.anonKey} check={check} />
    </>
  );
}
