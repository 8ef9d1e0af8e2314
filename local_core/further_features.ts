import { makeDatabases } from './database/databases.ts';
import { makeEditing } from './document/editing.ts';
import type { Handlers } from './engine/handlers.ts';
import { copies } from './folder/copies.ts';
import { newWorkspaces } from './folder/new_workspace.ts';
import { pages } from './folder/pages.ts';
import { rowPages } from './folder/row_pages.ts';
import { tablesInTexts } from './folder/tables_in_texts.ts';
import { trash } from './folder/trash.ts';
import { newUsers } from './users/new_users.ts';

/**
 * What nobody needs to get to their first page. It is loaded when something of it is first asked for: the sign-in does
 * that as it opens.
 */
export const furtherFeatures: Handlers = {
  ...newUsers,
  ...newWorkspaces,
  ...pages,
  ...copies,
  ...trash,
  ...makeEditing(tablesInTexts),
  ...makeDatabases(rowPages),
};
