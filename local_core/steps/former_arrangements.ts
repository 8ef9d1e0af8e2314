import type { Step } from '../store/steps.ts';

/** Boards and calendars come back to what they were when their field gets its old type again. */
export const formerArrangements: Step = {
  name: 'former arrangements',
  sql: `
  -- How a field arranged a view before it got another type.
  CREATE TABLE former_arrangements (
    view INTEGER NOT NULL REFERENCES database_views ON DELETE CASCADE,
    field INTEGER NOT NULL REFERENCES fields ON DELETE CASCADE,
    type INTEGER NOT NULL,
    -- The groups of a board as JSON, in its order.
    groups TEXT NOT NULL,
    -- The field that was made to take its place.
    stand_in INTEGER REFERENCES fields ON DELETE SET NULL,
    PRIMARY KEY (view, field, type)
  ) WITHOUT ROWID;
  CREATE INDEX former_arrangements_of_field ON former_arrangements (field);
  CREATE INDEX former_arrangements_with_stand_in ON former_arrangements (stand_in);
  `,
};
