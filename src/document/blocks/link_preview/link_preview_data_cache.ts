import { keptLinkCards } from '~/platform/link_cards.ts';
import { type LinkPreviewData, linkPreviewDataFrom } from './link_preview_data.ts';

/** The previews that this device has seen: a document opens with them, also without a network. */
export const linkPreviewDataCache = {
  /** Null when there is none, or none that can be read. */
  async get(url: string): Promise<LinkPreviewData | null> {
    const stored = await keptLinkCards.find(url);
    return stored === undefined ? null : linkPreviewDataFrom(stored);
  },

  /** `askedAt` is when its page was asked for. */
  set: (
    url: string,
    { title, description, imageUrl }: LinkPreviewData,
    askedAt = Date.now(),
  ): Promise<void> => keptLinkCards.keep(url, JSON.stringify({ title, description, imageUrl }), askedAt),
};
