import { useState } from 'react';
import { useLoading, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { writeClipboard } from '~/platform/clipboard.ts';
import { type CloudConfig, cloudConfigKey } from '~/settings/cloud/cloud_config.ts';
import { ErrorView } from '~/ui_kit/elements/error_view.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { CloudSettingPB } from '~proto/cloud_pb.ts';
import { MobileSettingItem, MobileSettingSwitch } from '../setting_group.tsx';
import css from './cloud_sections.module.css';

/** What the core does with the pages of whoever is signed in. The switches show what it reports. */
export function CloudSwitches({ withEncryption = false }: { withEncryption?: boolean }) {
  const config = services.get(cloudConfigKey);
  const [loaded] = useLoading(config.load);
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
  const [isAskedFor, setAskedFor] = useState(false);
  const turnOn = async () => {
    setAskedFor(true);
    const answer = await config.change({ enableEncrypt: true });
    if (answer.kind === 'failure') setAskedFor(false);
  };
  const copySecret = async () => {
    const isCopied = await writeClipboard({ text: encryptSecret });
    showMessage(t(isCopied ? 'message.copy.success' : 'message.failed'));
  };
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
          onTap={() => void copySecret()}
        />
      )}
    </>
  );
}
