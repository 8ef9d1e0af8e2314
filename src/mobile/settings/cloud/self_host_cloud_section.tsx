/*
 * Holds the typed address of one's own server and gives it to RestartSection through check, which
 * runs when the restart is asked for.
 */
import { useState } from 'react';
import { selfHostGuide } from '~/platform/maker_addresses.ts';
import { validateCloudURL } from '~/settings/cloud/validate_cloud_url.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { Server } from '~/user/cloud/cloud_settings.ts';
import { CloudURLField } from './cloud_url_field.tsx';
import { GuideLink } from './guide_link.tsx';
import { RestartSection } from './restart_section.tsx';

/** For the maker's cloud on a server of one's own. */
export function SelfHostCloudSection({ initial }: { initial: Server }) {
  const [url, setUrl] = useState(initial.url);
  const [urlError, setUrlError] = useState('');
  // The text is validated here and not while it is typed. A success keeps the other fields of
  // initial and takes the value that the validation gave back, not the raw text. A failure sets
  // the error of the field and ends without a return value, which stops the restart.
  const check = (): Server | undefined => {
    const checked = validateCloudURL(url, t('settings.menu.velQuistCloudUrlCanNotBeEmpty'));
    if (checked.kind === 'success') return { ...initial, url: checked.value };
    setUrlError(checked.failure);
  };
  return (
    <>
      <GuideLink address={selfHostGuide} />
      <CloudURLField
        title={t('settings.menu.cloudURL')}
        initialText={initial.url}
        errorText={urlError}
        onChanged={(text) => {
          // An error belongs to the text that was checked, so an edit takes it away.
          setUrl(text);
          setUrlError('');
        }}
      />
      <RestartSection showRestartHint={url !== ''} check={check} />
    </>
  );
}
