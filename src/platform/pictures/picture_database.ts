import { databaseNamed } from '~/base/indexed_db.ts';
import { makeShelfOfCopies } from '../web_copies.ts';

/**
 * Where the device keeps pictures: every browser takes them there, also from a page. `own`: what people have added, by
 * its name. `kept`: copies of pictures from the web.
 */
export const pictureDatabase = databaseNamed('pictures', (database) => {
  database.createObjectStore('own');
  makeShelfOfCopies(database, 'kept');
});
