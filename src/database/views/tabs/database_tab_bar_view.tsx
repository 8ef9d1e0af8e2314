/*
 * Shows the selected view of a table below a bar with the view button and the property button.
 * `DatabaseTabs` holds which views there are and which is selected; this component follows it,
 * draws that view and reports each change of tab or row through `onShown`. Until the views are
 * known it only waits.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { givenName } from '~/bridge/protocol/given_name.ts';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { useIsLow } from '~/ui_kit/wide/is_low.ts';
import { type PageContentProps, ViewContent } from '~/workspace/pages/page_types.tsx';
import { useView } from '~/workspace/views/use_view.ts';
import { PaperTable } from '../../written/paper_table.tsx';
import { DatabasePropertyButton } from '../fields/database_property_button.tsx';
import { useKeptHistories } from '../history/use_kept_histories.ts';
import { BarAboveView } from './bar_above_view.tsx';
import css from './database_tab_bar.module.css';
import { DatabaseTabs } from './database_tabs.ts';
import { MobileDatabaseViewButton } from './mobile_database_view_button.tsx';

/** A table with all its views: one of them is shown, and the button above it leads to the others. */
export function DatabaseTabBarView({
  view,
  arguments: opened,
  isEmbedded = false,
  onShown,
  buttons,
}: PageContentProps) {
  // Made once per mount: another `view` or other arguments later on don't reach it.
  const [tabs] = useState(() => new DatabaseTabs(view.id, opened));
  // `follow` returns the function that ends it, which serves as the cleanup.
  useEffect(() => tabs.follow(), [tabs]);
  const { viewIds, selectedId, rowId } = useStore(tabs);
  const selected = useView(selectedId);
  const isLow = useIsLow() && !isEmbedded;
  useKeptHistories(selected);

  // The table's own view is reported as no tab at all.
  const tell = useEffectEvent(() =>
    onShown?.({ rowId, tabId: selectedId === view.id ? undefined : selectedId }),
  );
  const isKnown = viewIds.length > 0;
  // biome-ignore lint/correctness/useExhaustiveDependencies: it tells of just these
  useEffect(() => {
    // Nothing is told before the views are known, since the first `selectedId` comes unchecked
    // from the arguments and may name a tab that has gone.
    if (isKnown) tell();
  }, [isKnown, selectedId, rowId]);

  // Has to stay below all hooks, which must run in the same order each time.
  if (!isKnown || !selected) return <Waiting />;
  // The keys make the content and the paper table start afresh with each tab, so no state passes
  // from one view to another.
  return (
    <div className={css.frame} data-embedded={isEmbedded || undefined} data-low={isLow || undefined}>
      <BarAboveView viewId={selectedId} scrollsAlong={isLow}>
        <MobileDatabaseViewButton view={selected} tabs={tabs} />
        <div className={css.buttons}>
          {buttons}
          <DatabasePropertyButton viewId={selectedId} />
        </div>
      </BarAboveView>
      <div className={css.content}>
        <ViewContent key={selectedId} view={selected} arguments={{ rowId }} isEmbedded={isEmbedded} />
      </div>
      <PaperTable
        key={selectedId}
        viewId={selectedId}
        name={isEmbedded || selectedId !== view.id ? givenName(selected) : ''}
      />
    </div>
  );
}
