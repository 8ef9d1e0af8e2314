import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';

/** Makes the workspace that every new user gets, and gives its id. */
export function createWorkspaceWithFirstPage({ store, now }: Context): string {
  const id = newId();
  store.run('INSERT INTO workspaces (id, name, create_time) VALUES (?, ?, ?)', id, 'My workspace', now);
  return id;
}

/** Makes a damaged workspace usable again, under the same id. */
export function resetWorkspace({ store, now }: Context, id: string): void {
  store.run(
    'INSERT OR REPLACE INTO workspaces (id, name, create_time) VALUES (?, ?, ?)',
    id,
    'My workspace',
    now,
  );
}
