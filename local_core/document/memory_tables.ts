/**
 * SQL for a temporary table, which lives only as long as its database connection.
 */
export const documentMemory = `
  -- Texts that no block has claimed yet. The block follows at once, or never.
  CREATE TEMP TABLE unclaimed_texts (
    document_id TEXT NOT NULL,
    id TEXT NOT NULL,
    text TEXT NOT NULL,
    PRIMARY KEY (document_id, id)
  ) WITHOUT ROWID;
`;
