/**
 * Holds reminders as encoded records; an id is unique only within one person.
 */
export const reminderTables = `
  -- In the order of their creation. A record is an encoded ReminderPB.
  CREATE TABLE reminders (
    place INTEGER PRIMARY KEY,
    user_id INTEGER NOT NULL,
    id TEXT NOT NULL,
    record BLOB NOT NULL,
    UNIQUE (user_id, id)
  );
`;
