import { shorten } from '~/base/short_text.ts';
import type { Store } from '../store/store.ts';
import type { Document } from './block_actions.ts';
import { deltaIn } from './block_data.ts';

/** In UTF-16 units. The first words are shown where a page has no name. */
const longest = 80;
/** So many blocks are looked at: a page of a thousand pictures must not cost anything at each step either. */
const mostBlocks = 30;

/** Stores a document's first words, which are shown while its page has no name. Runs at every step of an editor. */
export function keepFirstWords(store: Store, document: Document): void {
  store.run(
    'UPDATE views SET first_words = ?1 WHERE id = ?2 AND first_words IS NOT ?1',
    wordsBelow(store, document.id, document.pageId, { blocks: mostBlocks }),
    document.id,
  );
}

/** Reads the first words that nobody has kept yet, as in stores from before there were any. */
export function readMissingFirstWords(store: Store): void {
  const documents = store.rows<Document>(
    'SELECT id, page_id AS pageId FROM views JOIN documents USING (id) WHERE first_words IS NULL',
  );
  if (documents.length === 0) return;
  store.transaction(() => {
    for (const document of documents) keepFirstWords(store, document);
    store.room.take(true);
  });
}

function wordsBelow(store: Store, documentId: string, parentId: string, left: { blocks: number }): string {
  for (let index = 0; left.blocks > 0; index++) {
    const block = store.row<{ id: string; data: string; text: string | null }>(
      `SELECT id, data, (SELECT text FROM texts WHERE document_id = ?1 AND id = text_id) AS text
       FROM blocks WHERE document_id = ?1 AND parent_id = ?2 ORDER BY place LIMIT 1 OFFSET ?3`,
      documentId,
      parentId,
      index,
    );
    if (!block) return '';
    left.blocks -= 1;
    const delta = deltaIn(block.data) ?? deltaIn(`{"delta":${block.text}}`) ?? [];
    const words = wordsIn(delta) || wordsBelow(store, documentId, block.id, left);
    if (words) return words;
  }
  return '';
}

/** The first line with text. Mentions are left out, since two pages may mention each other, and so are formulas. */
function wordsIn(delta: readonly unknown[]): string {
  let text = '';
  for (const operation of delta as readonly { insert?: unknown; attributes?: unknown }[]) {
    const { insert, attributes } = operation ?? {};
    const { mention, formula } = Object(attributes);
    if (typeof insert === 'string' && !mention && !formula) text = (text + insert).trimStart();
    if (text.length > longest) break;
  }
  const [line = ''] = text.split('\n', 1);
  return cut(line.trim().replace(/\s+/g, ' '));
}

/** Shortens a line to whole words. A word too long for that is cut. */
function cut(line: string): string {
  const short = shorten(line, longest);
  const end = short.lastIndexOf(' ');
  return short !== line && end > longest / 2 ? short.slice(0, end) : short;
}
