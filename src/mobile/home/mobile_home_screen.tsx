/*
 * Reads the current workspace once, when the screen mounts, and draws what the answer allows:
 * nothing while it is pending, the failure page if the read failed, else the workspace's name
 * above a flat list of its views. The answer lives in local state and nothing here asks again, so
 * a new read takes a new mount.
 */
import { useEffect, useState } from 'react';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { push } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { WorkspacePB } from '~proto/folder_pb.ts';
import css from './mobile_home_screen.module.css';
import { WorkspaceFailedToLoadPage } from './workspace_failed_to_load_page.tsx';

/** The workspace and its pages. */
export function MobileHomeScreen() {
  const [workspace, setWorkspace] = useState<CoreResult<WorkspacePB>>();
  // `void` makes the effect return undefined instead of the promise, because React takes what an
  // effect returns for its cleanup.
  useEffect(() => void send('ReadCurrentWorkspace').then(setWorkspace), []);
  // Undefined means that no answer has come yet, which is not a failure.
  if (!workspace) return null;
  if (workspace.kind === 'failure') return <WorkspaceFailedToLoadPage />;
  const { name, views } = workspace.value;
  return (
    <main className={css.screen}>
      <header className={css.header}>
        <StyledText as="h1" fontSize={20} lineHeight={28} fontWeight={600} overflow="ellipsis">
          {name}
        </StyledText>
        <HoverIconButton
          icon={<SvgIcon icon="24x/m_setting" />}
          tooltipText={t('settings.title')}
          width={32}
          onPressed={() => push('/settings')}
        />
      </header>
      <ul>
        {views.map((view) => (
          <li key={view.id} className={css.page}>
            <StyledText fontSize={18} lineHeight={26} fontWeight={500} overflow="ellipsis">
              {view.name || t('menuAppHeader.defaultNewPageName')}
            </StyledText>
          </li>
        ))}
      </ul>
    </main>
  );
}
