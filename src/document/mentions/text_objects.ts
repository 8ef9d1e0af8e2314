import type { TextObject } from '~/editor/core/text_object.ts';
import { mentionKey, readMention } from './mention.ts';
import { nameOfMentionedPage } from './mentioned_pages.ts';

/** What can stand in a line of a document, with its words for copies and other programs. */
export const textObjects: readonly TextObject[] = [
  {
    attribute: mentionKey,
    toPlainText(stored) {
      const mention = readMention(stored);
      return mention?.type === 'page' ? nameOfMentionedPage(mention.pageId) : '';
    },
  },
  { attribute: 'formula', toPlainText: String },
];
