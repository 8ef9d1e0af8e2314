/*
 * Shows the address of one's own server in a row that opens a sheet for editing it, and a second
 * row that leads back to the default cloud. Both ways end in changeServer. The sheet gets the
 * address as a starting value and keeps its own copy of the text from then on.
 */
import { useState } from 'react';
import { useLoading } from '~/base/react.ts';
import { changeServer } from '~/settings/cloud/change_server.ts';
import { validateCloudURL } from '~/settings/cloud/validate_cloud_url.ts';
import { ObscurableTextField } from '~/ui_kit/elements/obscurable_text_field.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { defaultCloudBaseUrl, readServer, type Server } from '~/user/cloud/cloud_settings.ts';
import { MobileSettingGroup, MobileSettingItem } from '../setting_group.tsx';
import css from './cloud_sections.module.css';

/**
 * What the row for the way back stores. That row needs a default address that isn't empty and a
 * present server of another type.
 */
const ownCloud: Server = { type: 'velquistCloud', url: defaultCloudBaseUrl, anonKey: '' };

/** Lets people name their own server before they sign in, and leads back from one that doesn't let them in. */
export function SelfHostSettingGroup() {
  const [server] = useLoading(readServer);
  // The group is left out until the server is read, as neither the address nor the need for a way
  // back is known before.
  if (server === undefined) return null;
  // The address of another type doesn't belong in this field: with a 'supabase' server url becomes
  // '', so the row has no subtitle and the sheet starts empty.
  const url = server.type === 'velquistCloudSelfHost' ? server.url : '';
  return (
    <MobileSettingGroup title={t('settings.menu.cloudVelquistSelfHost')}>
      <MobileSettingItem
        name={t('settings.menu.cloudURL')}
        subtitle={url}
        onTap={() =>
          void openSheet(() => <SelfHostURLSheet url={url} />, {
            title: t('settings.menu.cloudURL'),
            withDragHandle: true,
            withHeader: true,
            withCloseButton: true,
            withDivider: false,
            padding: '8px 16px 16px',
          })
        }
      />
      {defaultCloudBaseUrl && server.type !== ownCloud.type && (
        <MobileSettingItem
          name={t('settings.menu.cloudVelquistAgain')}
          onTap={() => void changeServer(ownCloud)}
        />
      )}
    </MobileSettingGroup>
  );
}

function SelfHostURLSheet({ url }: { url: string }) {
  const [text, setText] = useState(url);
  const [error, setError] = useState('');
  // Set after a valid address and not set back. The field and the button then lose their handlers,
  // so that a further tap or submit doesn't start a second change.
  const [isStored, setStored] = useState(false);
  const submit = () => {
    const checked = validateCloudURL(text, t('settings.menu.velQuistCloudUrlCanNotBeEmpty'));
    // The return keeps isStored false, so the text can be corrected and submitted again.
    if (checked.kind === 'failure') return setError(checked.failure);
    setStored(true);
    void changeServer({ type: 'velquistCloudSelfHost', url: checked.value, anonKey: '' });
  };
  return (
    <div className={css.form}>
      <ObscurableTextField
        label={t('settings.menu.cloudURL')}
        hintText={t('settings.menu.cloudURLHint')}
        keyboardType="url"
        autoComplete="off"
        autoFocus
        initialText={url}
        errorText={error}
        onChanged={(changed) => {
          // The stored text and its error change together: the old error would otherwise stand
          // beside text that hasn't been checked.
          setText(changed);
          setError('');
        }}
        onSubmitted={isStored ? undefined : submit}
      />
      <RoundedTextButton
        title={t('settings.menu.restartApp')}
        height={48}
        radius={12}
        onPressed={isStored ? undefined : submit}
      />
    </div>
  );
}
