import { makeDatabases } from './database/databases.ts';
import type { Handlers } from './engine/handlers.ts';
import { copies } from './folder/copies.ts';
import { rowPages } from './folder/row_pages.ts';
import { trash } from './folder/trash.ts';

/** What nobody needs to get to the first page. It is loaded when something of it is first asked for. */
export const furtherFeatures: Handlers = { ...copies, ...trash, ...makeDatabases(rowPages) };
