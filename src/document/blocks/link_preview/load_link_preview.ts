import { logError } from '~/bridge/log.ts';
import { readWebPage } from '~/platform/web_page.ts';
import { type LinkPreviewData, saysNothing } from './link_preview_data.ts';
import { linkPreviewDataCache } from './link_preview_data_cache.ts';

/** Each page is asked for once, however many cards lead to it. */
const asked = new Map<string, Promise<LinkPreviewData | null>>();

/**
 * What the card of a link shows; null when there is nothing to show. A preview that is on the device comes at
 * once, and is made new for the next time.
 */
export async function loadLinkPreview(url: string): Promise<LinkPreviewData | null> {
  let fresh = asked.get(url);
  if (!fresh) {
    fresh = fetchLinkPreview(url);
    asked.set(url, fresh);
    // What couldn't be read may be readable the next time.
    void fresh.then((data) => data ?? asked.delete(url));
  }
  return (await linkPreviewDataCache.get(url).catch(() => null)) ?? fresh;
}

async function fetchLinkPreview(url: string): Promise<LinkPreviewData | null> {
  const askedAt = Date.now();
  try {
    const { html, address } = await readWebPage(url);
    const { readLinkPreview } = await import('./read_link_preview.ts');
    const data = readLinkPreview(html, address);
    if (saysNothing(data)) return null;
    await linkPreviewDataCache.set(url, data, askedAt).catch(logError);
    return data;
  } catch (error) {
    logError(error);
    return null;
  }
}
