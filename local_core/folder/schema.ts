export const folderTables = `
  CREATE TABLE workspaces (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    create_time INTEGER NOT NULL
  ) WITHOUT ROWID;
`;
