import type { Step } from '../store/steps.ts';

/** A cell is read as it was written, however many types its field has had since. */
export const writtenTypes: Step = {
  name: 'written types',
  sql: `
  -- The type that a field had when one of its cells was last written, for cells that were put aside under several
  -- types since. Of one that was put aside under a single type, that is the one.
  CREATE TABLE written_types (
    field INTEGER NOT NULL REFERENCES fields ON DELETE CASCADE,
    row INTEGER NOT NULL,
    type INTEGER NOT NULL,
    -- That of the field. A rescue tells rows by their values, and there are others with three numbers.
    database INTEGER NOT NULL,
    PRIMARY KEY (field, row)
  ) WITHOUT ROWID;
  `,
};
