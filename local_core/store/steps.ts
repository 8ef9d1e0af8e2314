import type { Store } from './store.ts';

/** Brings stores to their next form. It never changes once it has landed, since stores have been through it. */
export interface Step {
  /** By this a store remembers the step. */
  name: string;
  sql: string;
}

/**
 * The steps that the store lacks; undefined when it has been through others, as a newer version of the app
 * wrote it. Names tell, not numbers: of two steps that were added side by side, a store may have only one.
 */
export function missingSteps(store: Store, steps: readonly Step[]): Step[] | undefined {
  const taken = store.value<number>('PRAGMA user_version')!;
  if (taken > steps.length) return undefined;
  // The list begins with the second step.
  const names =
    taken > 1 ? store.column('SELECT name FROM steps') : steps.slice(0, taken).map(({ name }) => name);
  const missing = steps.filter(({ name }) => !names.includes(name));
  return missing.length + names.length === steps.length ? missing : undefined;
}

/** Takes the store through the steps that it lacks: all of them, or none. */
export function takeSteps(store: Store, missing: readonly Step[], steps: readonly Step[]): void {
  if (missing.length === 0) return;
  store.transaction(() => {
    for (const { sql } of missing) store.script(sql);
    if (steps.length > 1) {
      store.script(
        'CREATE TABLE IF NOT EXISTS steps (name TEXT PRIMARY KEY) WITHOUT ROWID; DELETE FROM steps',
      );
      for (const { name } of steps) store.run('INSERT INTO steps VALUES (?)', name);
    }
    store.script(`PRAGMA user_version = ${steps.length}`);
    store.room.take(true);
  });
}
