/*
 * Draws the workspace's top-level pages under a heading that folds them, next to a button that
 * adds a page. Whether the section is open is kept in a store from `services`, not in the
 * component, so a tap on the heading writes to the store and the subscription draws the result.
 * The tree exists only while the section is open.
 */
import type { ReactNode } from 'react';
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { createPage } from '~/workspace/pages/create_page.ts';
import { expandedViewsKey } from '~/workspace/tree/expanded_views.ts';
import { useChildIds } from '~/workspace/views/use_view.ts';
import { PageTree } from '../page_tree/page_tree.tsx';
import css from './home.module.css';

interface MobilePersonalSectionProps {
  workspaceId: string;
  /** Stands in the pages' place when they can't be read. */
  failure: ReactNode;
}

/** The workspace's pages. */
export function MobilePersonalSection({ workspaceId, failure }: MobilePersonalSectionProps) {
  const expanded = services.get(expandedViewsKey);
  // The tap handler writes the opposite of this drawn value under the same key, 'personal'. The
  // two keys have to stay equal, or a tap would no longer fold this section.
  const isExpanded = useStore(expanded, () => expanded.isSectionExpanded('personal'));
  // Undefined puts `failure` in the tree's place. An empty array is truthy, so a workspace without
  // pages still gets a tree, just one with no roots.
  const viewIds = useChildIds(workspaceId);
  return (
    <section className={css.personal}>
      <div className={css.sectionHeader}>
        <h2>
          <TapArea
            className={css.fold}
            pressReach={10}
            aria-expanded={isExpanded}
            onTap={() => void expanded.setExpanded('personal', !isExpanded)}
          >
            <StyledText fontSize={20} lineHeight={28} fontWeight={600} overflow="ellipsis">
              {t('sideBar.personal')}
            </StyledText>
            <SvgIcon icon="24x/drop_menu_hide" size={20} />
          </TapArea>
        </h2>
        <TapArea
          className={css.newPage}
          label={t('pageTree.newPage')}
          onTap={() => void createPage({ parentViewId: workspaceId, index: 0 })}
        >
          <SvgIcon icon="16x/add" size={26} />
        </TapArea>
      </div>
      {isExpanded &&
        (viewIds ? (
          <PageTree
            rootIds={viewIds}
            label={t('sideBar.personal')}
            indent={16}
            isDraggable
            actions={['delete', 'favorite', 'more']}
          />
        ) : (
          failure
        ))}
    </section>
  );
}
