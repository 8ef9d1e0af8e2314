import { databaseMemory, databaseTables } from './database/schema.ts';
import { documentMemory, documentTables } from './document/schema.ts';
import { folderTables } from './folder/schema.ts';
import { reminderTables } from './reminders/schema.ts';
import { settingTables } from './settings/schema.ts';
import type { Schema } from './store/open_store.ts';
import { userTables } from './users/schema.ts';

/** All tables of the store. Each feature keeps its own beside its handlers. */
export const schema: Schema = {
  migrations: [
    [userTables, settingTables, reminderTables, folderTables, documentTables, databaseTables].join('\n'),
  ],
  essential: ['users', 'session', 'settings', 'workspaces', 'views'],
  memory: [documentMemory, databaseMemory].join('\n'),
};
