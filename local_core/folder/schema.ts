/**
 * Creates the tables that hold workspaces, the tree of views and the trash. The tree rests on
 * parent_id and place alone; as a real number, place leaves room between neighbours, such as 1.5
 * between 1 and 2. A view in the trash keeps its row and parent, and its trash_item holds a number
 * from trash_items. No foreign key ties these together, so parent_id can name a view that is gone,
 * and readers must allow for that.
 */
export const folderTables = `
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
`;
