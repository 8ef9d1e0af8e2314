/**
 * Creates the tables behind the accounts: each user names one workspace, and the session row names
 * a user and outlasts signing out through its signed_in flag.
 */
export const userTables = `
  CREATE TABLE users (
    id INTEGER PRIMARY KEY,
    email TEXT NOT NULL,
    name TEXT NOT NULL,
    icon_url TEXT NOT NULL DEFAULT '',
    -- Encrypted; null when there is none.
    openai_key BLOB,
    stability_ai_key BLOB,
    workspace_id TEXT NOT NULL
  );

  -- At most one row: the last user of this device, who may have signed out.
  CREATE TABLE session (
    only INTEGER PRIMARY KEY CHECK (only = 1),
    user_id INTEGER NOT NULL REFERENCES users (id),
    signed_in INTEGER NOT NULL
  );
`;
