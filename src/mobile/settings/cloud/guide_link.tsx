import { openLink } from '~/platform/links.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileSettingItem } from '../setting_group.tsx';

/** Leads to the makers' guide on running a server. Builds that name none have no such row. */
export const GuideLink = ({ address }: { address: string }) =>
  address && (
    <MobileSettingItem name={t('settings.menu.selfHostGuide')} onTap={() => void openLink(address)} />
  );
