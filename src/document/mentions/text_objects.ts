/*
 * Tells the editor how to treat the two things that stand in a line as one letter: mentions and
 * formulas. The editor finds an entry by its attribute and hands over the stored value, which
 * `readMention` checks each time, since a document can hold values that it doesn't know.
 */
import { services } from '~/base/services.ts';
import { textUnder } from '~/editor/core/attributes.ts';
import type { TextObject } from '~/editor/core/text_object.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { formatDateWithTime } from '~/settings/format_date.ts';
import { isPageThere } from '~/workspace/pages/is_page_there.ts';
import { readOwnAddress } from '~/workspace/pages/view_address.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { mentionAttributes, mentionKey, readMention } from './mention.ts';
import { nameOfMentionedPage } from './page/mentioned_pages.ts';

/** What can stand in a line of a document, with its words for copies and other programs. */
export const textObjects: readonly TextObject[] = [
  {
    attribute: mentionKey,
    toPlainText(stored) {
      const mention = readMention(stored);
      if (!mention) return '';
      // A page's name comes from the cache as it is now, so it is empty until the page has been
      // loaded.
      return mention.type === 'page'
        ? nameOfMentionedPage(mention.pageId)
        : formatDateWithTime(mention.date, mention.includeTime, services.get(appearanceSettingsKey).state);
    },
    shows(stored) {
      const mention = readMention(stored);
      return mention?.type === 'page' ? mention.pageId : undefined;
    },
    isThere: isPageThere,
    /** Takes the reminder off a date: a text from elsewhere could hold thousands, and all would ring. */
    fromStranger(stored) {
      const mention = readMention(stored);
      // Pages, and values that can't be read, go through untouched. A date is written anew without
      // its reminder and keeps its day and time.
      if (mention?.type !== 'date') return stored;
      return mentionAttributes({ ...mention, reminderOption: 'none', reminderId: undefined })[mentionKey];
    },
    // An address that isn't one of the app's own pages gives undefined at once, any other a
    // promise.
    fromAddress(address) {
      const page = readOwnAddress(address);
      return page && mentionOf(page.id);
    },
  },
  { attribute: 'formula', toPlainText: (formula) => textUnder({ formula }, 'formula') },
];

async function mentionOf(pageId: string): Promise<unknown> {
  // The page is loaded first, so an address whose page can't be read becomes no mention.
  const found = await services.get(viewCacheKey).load(pageId);
  return found.kind === 'success' ? mentionAttributes({ type: 'page', pageId })[mentionKey] : undefined;
}
