/**
 * Rows, fields and views have a short `key` beside their id, since a large table names them a million times.
 * A view's fields, rows and groups stand in the order of `place`.
 */
export const databaseTables = `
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
`;

/**
 * A temporary table belongs to one connection and is gone when that closes, so this has to run on
 * each new connection and starts with no view open. Changes are posted to the views that
 * openViewsOf finds through it; a view missing here still changes but isn't told. The primary key
 * keeps an id from standing here twice, so a plain insert of a view already open would fail. No
 * foreign key ties an id to its view: one that outlasts it does no harm there, since openViewsOf
 * selects from database_views.
 */
export const databaseMemory = `
  -- Views whose page was opened since the core started. They are told of every change.
  CREATE TEMP TABLE open_database_views (id TEXT PRIMARY KEY) WITHOUT ROWID;
`;
