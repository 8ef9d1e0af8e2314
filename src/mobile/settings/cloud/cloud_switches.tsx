/*
 * Loads the cloud settings and shows them as switches. A failed load gives an error view, and a
 * setting that hasn't arrived yet a waiting view. A change goes out through `config.change` and
 * comes back through the store, so a switch shows what the store holds and not what was tapped.
 * Turning on encryption takes several steps in a fixed order: confirm, noteNewSecret, the change
 * itself, then offerSecret.
 */
import { useState } from 'react';
import { useLoading, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { type CloudConfig, cloudConfigKey } from '~/settings/cloud/cloud_config.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { ErrorView } from '~/ui_kit/elements/error_view.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { copySecret, noteNewSecret, offerSecret } from '~/user/auth/encryption_secret.tsx';
import type { CloudSettingPB } from '~proto/cloud_pb.ts';
import { MobileSettingItem, MobileSettingSwitch } from '../setting_group.tsx';
import css from './cloud_sections.module.css';

/** What the core does with the pages of whoever is signed in. The switches show what it reports. */
export function CloudSwitches({ withEncryption = false }: { withEncryption?: boolean }) {
  const config = services.get(cloudConfigKey);
  // Only the failure is taken from here. The setting itself is read from the store, so that later
  // changes show as well.
  const [loaded] = useLoading(config.load);
  // May still be empty after a failed load, which is why the failure is checked first: the other
  // way round, the waiting view would hide the error.
  const setting = useStore(config);
  if (loaded?.kind === 'failure') return <ErrorView message={loaded.failure.msg} howToFix="" />;
  if (!setting) return <Waiting />;
  return (
    <div>
      <MobileSettingSwitch
        name={t('settings.menu.enableSync')}
        value={setting.enableSync}
        onChanged={(enableSync) => void config.change({ enableSync })}
      />
      {withEncryption && <EncryptionRows config={config} setting={setting} />}
    </div>
  );
}

/** Once it is on, encryption stays, and its secret can be taken along to another device. */
function EncryptionRows({ config, setting }: { config: CloudConfig; setting: CloudSettingPB }) {
  const { enableEncrypt: isOn, encryptSecret } = setting;
  // Set once the person has confirmed and taken back only when the change fails. After a success
  // it stays true, which does no harm because isOnTheWay also asks that encryption is still off.
  const [isAskedFor, setAskedFor] = useState(false);
  const turnOn = async () => {
    const isSure = await showMobileConfirmDialog({
      caption: t('settings.menu.enableEncryptPrompt'),
      confirmLabel: t('settings.menu.enableEncrypt'),
    });
    // Leaves before anything has changed, so the switch can be tapped again.
    if (!isSure) return;
    setAskedFor(true);
    // Awaited, so that the change isn't sent before this has finished.
    await noteNewSecret();
    const answer = await config.change({ enableEncrypt: true });
    // The secret is offered only after the change has succeeded. After a failure the ring goes and
    // the switch can be tapped again.
    if (answer.kind === 'success') await offerSecret();
    else setAskedFor(false);
  };
  // Covers the time between the confirmation and the store reporting encryption as on. Asked for
  // and still off shows the ring; once it is on, the ring goes by itself. In both states the
  // switch gets no handler, so encryption can't be asked for twice or turned off here.
  const isOnTheWay = isAskedFor && !isOn;
  return (
    <>
      <MobileSettingSwitch
        name={t('settings.menu.enableEncrypt')}
        value={isOn}
        waiting={isOnTheWay && <ProgressRing size={20} stroke={2} />}
        onChanged={isOn || isOnTheWay ? undefined : () => void turnOn()}
      />
      <StyledText
        as="p"
        className={css.about}
        fontSize={12}
        lineHeight={16}
        color="var(--text-2)"
        maxLines={13}
      >
        {t('settings.menu.enableEncryptPrompt')}
      </StyledText>
      {isOn && (
        <MobileSettingItem
          name={t('settings.menu.clickToCopySecret')}
          value="••••••••"
          onTap={() => void copySecret(encryptSecret)}
        />
      )}
    </>
  );
}
