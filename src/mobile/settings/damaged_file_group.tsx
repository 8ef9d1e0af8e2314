/*
 * Asks the service for the size of the damaged files and offers to save or remove them. The size
 * steers the group: 0 hides it, and a removal ends by asking for the size again.
 */
import { useEffect, useState } from 'react';
import { services } from '~/base/services.ts';
import { damagedFilesKey } from '~/bridge/damaged_files.ts';
import { logError } from '~/bridge/log.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileSettingGroup, MobileSettingItem } from './setting_group.tsx';

/** Lets the person save and remove what is left of a damaged store. Without any there is nothing to see. */
export function DamagedFileGroup() {
  const files = services.get(damagedFilesKey);
  // Starts at 0, so nothing shows while the size is read. If reading it fails, the error is logged
  // and the group stays hidden.
  const [size, setSize] = useState(0);
  useEffect(() => void files.size().then(setSize, logError), [files]);
  if (size === 0) return null;

  const askAndRemove = async () => {
    const isSure = await showMobileConfirmDialog({
      caption: t('settings.damagedFile.removePrompt'),
      confirmLabel: t('settings.damagedFile.remove'),
      confirmColor: 'var(--danger)',
    });
    if (!isSure) return;
    await files.remove();
    // Asked for again, not set to 0: if something is left, the row stays and shows what remains.
    setSize(await files.size());
  };
  // The shown size counts in millions, rounded and at least 1: 400000 gives 1 and 2600000 gives 3.
  return (
    <MobileSettingGroup title={t('settings.damagedFile.title')}>
      <MobileSettingItem
        name={t('settings.damagedFile.save')}
        value={t('settings.damagedFile.size', { size: Math.max(1, Math.round(size / 1e6)) })}
        onTap={() => void files.save()}
      />
      <MobileSettingItem name={t('settings.damagedFile.remove')} onTap={() => void askAndRemove()} />
    </MobileSettingGroup>
  );
}
