import type { Step } from '../store/steps.ts';

/** A field that only stood in for another one doesn't take the view from it later. */
export const arrangementOrder: Step = {
  name: 'arrangement order',
  sql: `
  -- Grows within a view with each field that stopped arranging it.
  ALTER TABLE former_arrangements ADD COLUMN place INTEGER;
  UPDATE former_arrangements SET place = 0;
  `,
};
