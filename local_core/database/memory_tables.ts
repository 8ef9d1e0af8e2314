/**
 * Sets up in SQL what the database part remembers only while its connection lives, since SQLite
 * drops TEMP tables when that closes. A deleted row gets one number in deleted_rows, and its
 * places, cells and former cells hang on that number. Removing the entry there clears all three by
 * cascade, which SQLite does only with foreign keys switched on. Moves have no such tie and stay
 * until they are deleted by themselves. The script can run once on each connection, because a
 * second CREATE of the same name fails.
 */
export const databaseMemory = `
  -- Views whose page was opened since the core started. They are told of every change.
  CREATE TEMP TABLE open_database_views (id TEXT PRIMARY KEY) WITHOUT ROWID;

  -- Rows that were deleted since the core started and can come back, in the order of their deletion. Their views and
  -- fields are known by their ids: a key is given again once its owner is gone.
  CREATE TEMP TABLE deleted_rows (
    number INTEGER PRIMARY KEY,
    id TEXT NOT NULL UNIQUE,
    database INTEGER NOT NULL,
    page_id TEXT NOT NULL,
    meta BLOB NOT NULL,
    create_time INTEGER NOT NULL,
    edit_time INTEGER NOT NULL
  );
  CREATE INDEX temp.deleted_rows_of_database ON deleted_rows (database);

  CREATE TEMP TABLE deleted_places (
    row INTEGER NOT NULL REFERENCES deleted_rows ON DELETE CASCADE,
    view TEXT NOT NULL,
    place REAL NOT NULL,
    -- The row before it, and the last of the moves until then.
    previous TEXT,
    moves INTEGER NOT NULL,
    PRIMARY KEY (row, view)
  ) WITHOUT ROWID;
  CREATE INDEX temp.deleted_places_of_view ON deleted_places (view);

  -- Each move of a row in a view with deleted ones. Both are known by their ids.
  CREATE TEMP TABLE moved_rows (
    number INTEGER PRIMARY KEY,
    view TEXT NOT NULL,
    row TEXT NOT NULL
  );
  CREATE INDEX temp.moves_of_row ON moved_rows (view, row);

  -- One for each field, with the type that it had then.
  CREATE TEMP TABLE deleted_cells (
    row INTEGER NOT NULL REFERENCES deleted_rows ON DELETE CASCADE,
    field TEXT NOT NULL,
    type INTEGER NOT NULL,
    content TEXT NOT NULL,
    PRIMARY KEY (row, field)
  ) WITHOUT ROWID;

  -- One for each type that a field has had, where these are several. Null: the cell held nothing under it.
  CREATE TEMP TABLE deleted_former_cells (
    row INTEGER NOT NULL REFERENCES deleted_rows ON DELETE CASCADE,
    field TEXT NOT NULL,
    type INTEGER NOT NULL,
    content TEXT,
    is_written INTEGER NOT NULL,
    PRIMARY KEY (row, field, type)
  ) WITHOUT ROWID;
`;
