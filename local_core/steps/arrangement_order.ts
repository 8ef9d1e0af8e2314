import type { Step } from '../store/steps.ts';

/** The order in which fields arranged a view. The later ones only stood in for the first, and don't come back. */
export const arrangementOrder: Step = {
  name: 'arrangement order',
  sql: `
  -- Grows within a view with each field that stopped arranging it.
  ALTER TABLE former_arrangements ADD COLUMN place INTEGER;
  UPDATE former_arrangements SET place = 0;
  `,
};
