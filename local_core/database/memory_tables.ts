export const databaseMemory = `
  -- Views whose page was opened since the core started. They are told of every change.
  CREATE TEMP TABLE open_database_views (id TEXT PRIMARY KEY) WITHOUT ROWID;
`;
