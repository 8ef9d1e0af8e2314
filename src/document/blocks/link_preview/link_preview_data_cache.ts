import { services } from '~/base/services.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { type LinkPreviewData, linkPreviewDataFrom } from './link_preview_data.ts';

const storage = () => services.get(keyValueStorageKey);

/** An address can read like the key of a setting, so the previews have keys of their own. */
const keyOf = (url: string) => `linkPreview ${url}`;

/** The previews that this device has seen: a document opens with them, also without a network. */
export const linkPreviewDataCache = {
  /** Null when there is none, or none that can be read. */
  async get(url: string): Promise<LinkPreviewData | null> {
    const stored = await storage().get(keyOf(url));
    return stored === undefined ? null : linkPreviewDataFrom(stored);
  },

  set: (url: string, { title, description, imageUrl }: LinkPreviewData): Promise<void> =>
    storage().set(keyOf(url), JSON.stringify({ title, description, imageUrl })),
};
