/*
 * Merges the handlers of the single features into one object keyed by event, and loads the further
 * ones through a dynamic import when they are first asked for.
 */
import { cloud } from './cloud/cloud.ts';
import { documents } from './document/documents.ts';
import type { Handlers } from './engine/handlers.ts';
import type { Host } from './engine/host.ts';
import { folder } from './folder/folder.ts';
import { queryDate } from './query_date/query_date.ts';
import { reminders } from './reminders/reminders.ts';
import { settings } from './settings/settings.ts';
import { Secrets } from './users/secrets.ts';
import { makeUsers } from './users/users.ts';

/** What the core can do, by event, besides its further features. */
export function makeFeatures(host: Host): Handlers {
  // Of two features with the same event, the one spread later would silently win.
  return {
    ...makeUsers(new Secrets(host)),
    ...cloud,
    ...settings,
    ...reminders,
    ...queryDate,
    ...folder,
    ...documents,
  };
}

export const loadFurtherFeatures = async (): Promise<Handlers> =>
  (await import('./further_features.ts')).furtherFeatures;
