import { textUnder } from '~/editor/core/attributes.ts';
import { type DateMention, readDateMention, storedDateMention } from '~/notifications/date_mention.ts';

export type Mention =
  { readonly type: 'page'; readonly pageId: string } | ({ readonly type: 'date' } & DateMention);

/** The text attribute that makes a letter a mention. */
export const mentionKey = 'mention';

/** Reads what a document holds under the attribute; null for what is no mention, or one from a newer app. */
export function readMention(stored: unknown): Mention | null {
  if (typeof stored !== 'object' || stored === null) return null;
  const members = stored as Readonly<Record<string, unknown>>;
  if (members.type === 'page') return { type: 'page', pageId: textUnder(members, 'page_id') };
  const date = readDateMention(members);
  return date && { type: 'date', ...date };
}

/** The text attributes of the letter that stands for it. */
export const mentionAttributes = (mention: Mention) => ({
  [mentionKey]:
    mention.type === 'page' ? { type: 'page', page_id: mention.pageId } : storedDateMention(mention),
});

export const dateOf = (date: Date): Mention => ({
  type: 'date',
  date,
  includeTime: false,
  reminderId: undefined,
  reminderOption: 'none',
});
