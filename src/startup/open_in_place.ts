import { services } from '~/base/services.ts';
import { openRow } from '~/database/views/row/open_row.ts';
import { push } from '~/ui_kit/stack/navigation.ts';
import { pushViewPage } from '~/workspace/pages/push_view_page.ts';
import { readOwnAddress, type ViewPageParameters, viewAddress } from '~/workspace/pages/view_address.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';

/**
 * Opens a link to a page or a row of the app on top of what is open. A tab of its own would show nothing: only one can
 * have the store. False for any other address.
 */
export function openInPlace(address: string): boolean {
  const page = readOwnAddress(address);
  if (page) {
    void openPage(page);
    return true;
  }
  const { host, pathname, searchParams } = new URL(address);
  const [viewId, rowId] = [searchParams.get('viewId'), searchParams.get('rowId')];
  if (host !== location.host || pathname !== '/MobileRowDetailPage' || !viewId || !rowId) return false;
  void openRow({ viewId, rowId });
  return true;
}

async function openPage({ id, title = '', arguments: pageArguments }: ViewPageParameters): Promise<void> {
  const found = await services.get(viewCacheKey).load(id);
  if (found.kind === 'success') await pushViewPage(found.value, pageArguments);
  // A page that can't be read says itself why.
  else push(viewAddress({ id, name: title, layout: ViewLayoutPB.Document }));
}
