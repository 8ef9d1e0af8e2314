import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { push } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { RecentViewsSection } from '../recent/recent_views_section.tsx';
import { useSignedIn } from '../shell/signed_in.tsx';
import css from './home.module.css';
import { MobileHomeHeader } from './mobile_home_header.tsx';
import { MobilePersonalSection } from './mobile_personal_section.tsx';

/** The first tab: what was open last, the page tree, the trash. */
export function MobileHomePage() {
  const { workspaceId } = useSignedIn().workspaceSettings;
  return (
    <div className={css.page}>
      <MobileHomeHeader />
      <div className={css.content}>
        <RecentViewsSection />
        <MobilePersonalSection workspaceId={workspaceId} />
        <MobileTrashEntry />
      </div>
    </div>
  );
}

const MobileTrashEntry = () => (
  <TapArea className={css.trash} pressReach={10} onTap={() => push('/trash')}>
    <SvgIcon icon="24x/m_delete" color="var(--icon-2)" />
    <StyledText fontSize={18} lineHeight={26} fontWeight={500}>
      {t('trash.text')}
    </StyledText>
  </TapArea>
);
