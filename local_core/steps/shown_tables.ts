import type { Step } from '../store/steps.ts';

/** Who moves or deletes a table asks at once which texts show it. */
export const shownTables: Step = {
  name: 'shown tables',
  sql: `
  -- What people have written may be no JSON.
  CREATE INDEX shown_tables ON blocks (CASE WHEN json_valid(data) THEN data ->> '$.view_id' END)
    WHERE type IN ('grid', 'board', 'calendar');
  `,
};
