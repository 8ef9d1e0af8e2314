/**
 * SQL for the stored tables of documents, blocks and texts, and for a temporary one. Blocks form a
 * tree through `parent_id`, and `children_of_block` yields the children of one parent already
 * sorted by `place`.
 */
export const documentTables = `
  CREATE TABLE documents (
    id TEXT PRIMARY KEY,
    -- The block that holds all others.
    page_id TEXT NOT NULL
  ) WITHOUT ROWID;

  -- The editor draws the ids of blocks and texts, which are unique only within their document.
  CREATE TABLE blocks (
    document_id TEXT NOT NULL,
    id TEXT NOT NULL,
    parent_id TEXT,
    -- Orders the children of one parent.
    place REAL NOT NULL,
    type TEXT NOT NULL,
    data TEXT NOT NULL,
    children_id TEXT NOT NULL,
    text_id TEXT,
    PRIMARY KEY (document_id, id)
  ) WITHOUT ROWID;
  CREATE INDEX children_of_block ON blocks (document_id, parent_id, place);

  -- Only the texts of blocks that don't hold theirs in their own data.
  CREATE TABLE texts (
    document_id TEXT NOT NULL,
    id TEXT NOT NULL,
    text TEXT NOT NULL,
    PRIMARY KEY (document_id, id)
  ) WITHOUT ROWID;
`;

/**
 * Kept apart from the stored tables, as a temporary table vanishes with its connection and has to
 * be created again for each.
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
