/*
 * Draws the home tab: the header at once, and the recent pages, the page tree and the trash entry
 * together when loading has ended. `HomeContent` waits for `loadHome`, which loads the tree and
 * the recent pages side by side. Its result carries no pages, only success or failure, so the
 * sections aren't handed any from here.
 */
import { useCallback } from 'react';
import { useLoading } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { push } from '~/ui_kit/stack/navigation.ts';
import { LoadFailure } from '~/ui_kit/state_container/load_failure.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { recentViewsKey } from '~/workspace/lists/recent_views.ts';
import { loadPageTree } from '~/workspace/tree/load_page_tree.ts';
import { RecentViewsSection } from '../recent/recent_views_section.tsx';
import { useSignedIn } from '../shell/signed_in.tsx';
import css from './home.module.css';
import { MobileHomeHeader } from './mobile_home_header.tsx';
import { MobilePersonalSection } from './mobile_personal_section.tsx';

/** The first tab: what was open last, the page tree, the trash. */
export function MobileHomePage() {
  return (
    <div className={css.page}>
      <MobileHomeHeader />
      <HomeContent />
    </div>
  );
}

/** All of it comes at once, so that nothing moves under a finger. */
function HomeContent() {
  const { workspaceId } = useSignedIn().workspaceSettings;
  // `useCallback` keeps the loader the same function from render to render, until another
  // workspace makes it a new one.
  const [loaded, loadAgain] = useLoading(useCallback(() => loadHome(workspaceId), [workspaceId]));
  if (!loaded) return <Waiting />;
  // A failure doesn't take the place of the whole tab. It is handed to the personal section with a
  // way to try again, and the recent pages and the trash stay in reach.
  return (
    <div className={css.content}>
      <RecentViewsSection />
      <MobilePersonalSection
        workspaceId={workspaceId}
        failure={loaded.kind === 'failure' && <LoadFailure failure={loaded.failure} onRetry={loadAgain} />}
      />
      <MobileTrashEntry />
    </div>
  );
}

async function loadHome(workspaceId: string): Promise<CoreResult<void>> {
  // Waits for both, so the slower one decides when the content appears. Only the result of the
  // page tree is kept; one that reports a failure for the recent pages isn't passed on.
  const [pages] = await Promise.all([loadPageTree(workspaceId), services.get(recentViewsKey).load()]);
  return pages;
}

const MobileTrashEntry = () => (
  <TapArea className={css.trash} pressReach={10} onTap={() => push('/trash')}>
    <SvgIcon icon="24x/m_delete" color="var(--icon-2)" />
    <StyledText fontSize={18} lineHeight={26} fontWeight={500}>
      {t('trash.text')}
    </StyledText>
  </TapArea>
);
