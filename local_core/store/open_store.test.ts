/*
 * Tests how `openStore` takes missing steps, refuses stores with unknown ones and undoes a step
 * that fails. All openings in a test share one place in memory, which receives the contents only
 * when a store is closed. So each store has to be closed before the next opening.
 */
import { expect, it } from 'vitest';
import { MemoryPlace } from './memory_place.ts';
import { openStore } from './open_store.ts';
import { loadSqlite } from './sqlite.ts';
import { Store } from './store.ts';

/** Opens the same store again and again, with the steps given by their SQL. */
async function opener(): Promise<(...steps: string[]) => Promise<Store>> {
  const sqlite = await loadSqlite();
  const place = new MemoryPlace(sqlite);
  return async (...steps) => {
    // Without essential tables and temporary ones, opening does little more than take the steps.
    const schema = { steps: steps.map((sql) => ({ name: sql, sql })), essential: [], memory: '' };
    const store = await openStore(sqlite, place, schema);
    // Instead of a store, `openStore` may answer with a number from `CoreStart`. As an error, it
    // can be expected like any other failure.
    if (!(store instanceof Store)) throw new Error(`Not opened: ${store}`);
    return store;
  };
}

it('brings an older store to the newest version, or leaves it as it was', async () => {
  const open = await opener();
  const first = `
    CREATE TABLE notes (id INTEGER PRIMARY KEY);
    CREATE TABLE lines (note REFERENCES notes ON DELETE CASCADE, text);`;
  // A table that gets another form is made anew, and the rows of others refer to it.
  const second = `
    CREATE TABLE new_notes (id INTEGER PRIMARY KEY, title NOT NULL);
    INSERT INTO new_notes SELECT id, 'Untitled' FROM notes;
    DROP TABLE notes;
    ALTER TABLE new_notes RENAME TO notes;`;
  let store = await open(first);
  store.run('INSERT INTO notes VALUES (1)');
  store.run("INSERT INTO lines VALUES (1, 'Milk')");
  store.close();

  // After the renaming there is a table `notes` again, so the added statement fails at the very
  // end of the step. All that the step did before, even dropping the old table, has to be undone.
  await expect(open(first, `${second} CREATE TABLE notes (text)`)).rejects.toThrow('already exists');
  store = await open(first);
  expect(store.rows('SELECT * FROM notes JOIN lines')).toEqual([{ id: 1, note: 1, text: 'Milk' }]);
  store.close();
  store = await open(first, second);
  // The line is still there although its table of notes was dropped: foreign keys are switched on
  // only after the steps, so the drop deletes no rows that refer to it.
  expect(store.rows('SELECT title, text FROM notes JOIN lines')).toEqual([
    { title: 'Untitled', text: 'Milk' },
  ]);
  // Now they are on, and the reference leads to the table made anew: deleting the note takes its
  // line along.
  store.run('DELETE FROM notes');
  expect(store.rows('SELECT * FROM lines')).toEqual([]);
  store.close();
  await expect(open(first)).rejects.toThrow('Not opened: 3');
});

it('takes each of two steps that were added side by side, whichever a store had first', async () => {
  const [first, mine, yours] = ['a', 'b', 'c'].map((name) => `CREATE TABLE ${name} (word)`) as [
    string,
    string,
    string,
  ];
  const open = await opener();
  (await open(first, yours)).close();
  // The store has taken `yours`, which this list lacks, so it counts as too new even though `mine`
  // is missing from it.
  await expect(open(first, mine)).rejects.toThrow('Not opened: 3');
  // The first round adds the step in the middle. The second finds nothing missing; taking a step
  // again would fail, as its table exists.
  for (let times = 0; times < 2; times++) {
    const store = await open(first, mine, yours);
    // The column `word` tells the tables of the steps from others in the store.
    expect(store.column("SELECT name FROM sqlite_schema WHERE sql LIKE '%word%' ORDER BY name")).toEqual([
      'a',
      'b',
      'c',
    ]);
    store.close();
  }
});
