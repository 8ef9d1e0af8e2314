import { send } from '~/bridge/dispatch.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import type { View } from '../views/view_cache.ts';
import type { PageArguments } from './page_types.tsx';
import { viewAddress } from './view_address.ts';

/**
 * Opens a page. Every road to a page leads through here: it also makes the page the latest one and
 * the first among the recent. Resolves when the page is closed.
 */
export async function pushViewPage(
  view: Pick<View, 'id' | 'name' | 'layout'>,
  pageArguments?: PageArguments,
): Promise<void> {
  void send('SetLatestView', { value: view.id });
  addToRecentViews(view.id);
  await pushForResult(viewAddress(view, pageArguments));
  // Pages that were opened from this one have come before it meanwhile.
  addToRecentViews(view.id);
}

const addToRecentViews = (viewId: string) =>
  void send('UpdateRecentViews', { viewIds: [viewId], addInRecent: true });
