import type { Step } from '../store/steps.ts';

/**
 * The tables with which the first stores were made.
 *
 * Blocks and texts are known by their document and their id. Rows, fields and views of databases have a short
 * `key` beside their id, since a large table names them a million times; a view's fields, rows and groups stand
 * in the order of `place`.
 */
export const firstTables: Step = {
  name: 'first tables',
  sql: `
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

  -- Settings of this device, each an encoded message.
  CREATE TABLE settings (
    name TEXT PRIMARY KEY,
    record BLOB NOT NULL
  ) WITHOUT ROWID;

  -- In the order of their creation. A record is an encoded ReminderPB.
  CREATE TABLE reminders (
    place INTEGER PRIMARY KEY,
    user_id INTEGER NOT NULL,
    id TEXT NOT NULL,
    record BLOB NOT NULL,
    UNIQUE (user_id, id)
  );

  CREATE TABLE workspaces (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    create_time INTEGER NOT NULL,
    -- The view that was open last.
    latest_view_id TEXT
  ) WITHOUT ROWID;

  CREATE TABLE views (
    id TEXT PRIMARY KEY,
    workspace_id TEXT NOT NULL,
    -- Another view, or the workspace. Null for the page of a table's row, which stands in no tree.
    parent_id TEXT,
    -- Orders the children of one parent. Those in the trash keep theirs.
    place REAL NOT NULL,
    name TEXT NOT NULL,
    layout INTEGER NOT NULL,
    icon_type INTEGER NOT NULL,
    -- Empty when the view has none.
    icon TEXT NOT NULL,
    create_time INTEGER NOT NULL,
    -- These two are null for views outside of the list, and order those in it. A favourite stays marked in
    -- the trash.
    favorite INTEGER,
    recent INTEGER,
    -- The item of the trash that holds the view; null when it isn't there.
    trash_item INTEGER
  ) WITHOUT ROWID;
  CREATE INDEX children_of_view ON views (parent_id, place);
  CREATE INDEX favorite_views ON views (favorite) WHERE favorite IS NOT NULL;
  CREATE INDEX recent_views ON views (recent) WHERE recent IS NOT NULL;
  CREATE INDEX views_in_trash ON views (trash_item) WHERE trash_item IS NOT NULL;

  -- What was deleted in one go: a view with all that lay below it. The newest has the highest number.
  CREATE TABLE trash_items (
    number INTEGER PRIMARY KEY,
    view_id TEXT NOT NULL,
    delete_time INTEGER NOT NULL
  );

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

  CREATE TABLE databases (
    key INTEGER PRIMARY KEY,
    id TEXT NOT NULL UNIQUE,
    -- Kept by the triggers below: to count 100,000 rows takes longer than to add one.
    row_count INTEGER NOT NULL DEFAULT 0
  );

  -- The first view is the oldest one; the others are linked to it.
  CREATE TABLE database_views (
    key INTEGER PRIMARY KEY,
    id TEXT NOT NULL UNIQUE,
    database INTEGER NOT NULL REFERENCES databases ON DELETE CASCADE,
    layout INTEGER NOT NULL,
    -- Kept while the view has another layout.
    grouping_field INTEGER,
    -- Encoded settings, null while they are as in a new view.
    board_setting BLOB,
    calendar_setting BLOB
  );
  CREATE INDEX views_of_database ON database_views (database);

  CREATE TABLE fields (
    key INTEGER PRIMARY KEY,
    id TEXT NOT NULL UNIQUE,
    database INTEGER NOT NULL REFERENCES databases ON DELETE CASCADE,
    name TEXT NOT NULL,
    type INTEGER NOT NULL,
    is_primary INTEGER NOT NULL
  );
  CREATE INDEX fields_of_database ON fields (database);

  -- One for each type that the field has or once had, so that going back restores it.
  CREATE TABLE type_options (
    field INTEGER NOT NULL REFERENCES fields ON DELETE CASCADE,
    type INTEGER NOT NULL,
    option BLOB NOT NULL,
    PRIMARY KEY (field, type)
  ) WITHOUT ROWID;

  CREATE TABLE view_fields (
    view INTEGER NOT NULL REFERENCES database_views ON DELETE CASCADE,
    field INTEGER NOT NULL REFERENCES fields ON DELETE CASCADE,
    place INTEGER NOT NULL,
    visibility INTEGER NOT NULL,
    width INTEGER NOT NULL,
    PRIMARY KEY (view, field)
  ) WITHOUT ROWID;
  CREATE INDEX views_of_field ON view_fields (field);

  CREATE TABLE rows (
    key INTEGER PRIMARY KEY,
    id TEXT NOT NULL UNIQUE,
    database INTEGER NOT NULL REFERENCES databases ON DELETE CASCADE,
    -- An encoded RowMetaPB with its length in front, as it stands in a list.
    meta BLOB NOT NULL,
    create_time INTEGER NOT NULL,
    edit_time INTEGER NOT NULL
  );
  CREATE INDEX rows_of_database ON rows (database);
  CREATE TRIGGER row_added AFTER INSERT ON rows BEGIN
    UPDATE databases SET row_count = row_count + 1 WHERE key = NEW.database;
  END;
  CREATE TRIGGER row_deleted AFTER DELETE ON rows BEGIN
    UPDATE databases SET row_count = row_count - 1 WHERE key = OLD.database;
  END;

  -- Places have gaps: a row goes between two others without moving them.
  CREATE TABLE row_order (
    view INTEGER NOT NULL REFERENCES database_views ON DELETE CASCADE,
    place REAL NOT NULL,
    row INTEGER NOT NULL REFERENCES rows ON DELETE CASCADE,
    PRIMARY KEY (view, place)
  ) WITHOUT ROWID;
  CREATE UNIQUE INDEX place_of_row ON row_order (row, view);

  -- By field, so that a column is read in one go. Cells without a value aren't kept.
  CREATE TABLE cells (
    field INTEGER NOT NULL REFERENCES fields ON DELETE CASCADE,
    row INTEGER NOT NULL,
    content TEXT NOT NULL,
    PRIMARY KEY (field, row)
  ) WITHOUT ROWID;

  -- What a cell held before its field changed its type, until the cell is next written.
  CREATE TABLE former_cells (
    field INTEGER NOT NULL REFERENCES fields ON DELETE CASCADE,
    row INTEGER NOT NULL,
    type INTEGER NOT NULL,
    content TEXT NOT NULL,
    PRIMARY KEY (field, row, type)
  ) WITHOUT ROWID;

  -- The columns of a board. The group without a choice holds the rows that are in no other.
  CREATE TABLE board_groups (
    view INTEGER NOT NULL REFERENCES database_views ON DELETE CASCADE,
    place INTEGER NOT NULL,
    id TEXT NOT NULL,
    choice TEXT,
    is_visible INTEGER NOT NULL,
    PRIMARY KEY (view, place)
  ) WITHOUT ROWID;
`,
};
