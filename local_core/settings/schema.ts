/**
 * SQL for the settings table, whose key allows one record per name.
 */
export const settingTables = `
  -- Settings of this device, each an encoded message.
  CREATE TABLE settings (
    name TEXT PRIMARY KEY,
    record BLOB NOT NULL
  ) WITHOUT ROWID;
`;
