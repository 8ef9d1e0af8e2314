import type { Step } from '../store/steps.ts';

/** A page that nobody has named is known by its first words. */
export const firstWords: Step = {
  name: 'first words',
  sql: `
  -- Those of the view's document, empty for tables. Null until they are read, which the next start does.
  ALTER TABLE views ADD COLUMN first_words TEXT;
  UPDATE views SET first_words = CASE layout WHEN 0 THEN NULL ELSE '' END;
  `,
};
