import { databaseNamed } from '~/base/indexed_db.ts';
import { makeShelfOfCopies, WebCopies } from './web_copies.ts';

/** What the pages that people link to tell of themselves, as JSON. */
export const keptLinkCards = new WebCopies<string>(
  databaseNamed('link_cards', (database) => makeShelfOfCopies(database, 'kept')),
  'kept',
  300,
);
