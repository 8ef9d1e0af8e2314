import { databaseMemory } from './database/memory_tables.ts';
import { documentMemory } from './document/memory_tables.ts';
import { arrangementOrder } from './steps/arrangement_order.ts';
import { firstTables } from './steps/first_tables.ts';
import { firstWords } from './steps/first_words.ts';
import { formerArrangements } from './steps/former_arrangements.ts';
import { shownTables } from './steps/shown_tables.ts';
import { workspaceOwners } from './steps/workspace_owners.ts';
import { writtenTypes } from './steps/written_types.ts';
import type { Schema } from './store/open_store.ts';

/** All tables of the store. */
export const schema: Schema = {
  steps: [
    firstTables,
    formerArrangements,
    workspaceOwners,
    writtenTypes,
    shownTables,
    firstWords,
    arrangementOrder,
  ],
  essential: ['users', 'session', 'settings', 'workspaces', 'views'],
  memory: [documentMemory, databaseMemory].join('\n'),
};
