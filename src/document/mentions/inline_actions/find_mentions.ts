import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { readAllViews } from '~/workspace/views/use_all_views.ts';
import { findInlineActions } from './inline_actions.ts';
import type { Finder } from './menu_search.ts';

/**
 * Pages and days that can be mentioned, but for the page in which one writes. Pages and the next days are there at
 * once. The core takes longer to read a date in the words.
 */
export const findMentions =
  (ownId: string | null): Finder =>
  async (query, found) => {
    const formats = services.get(appearanceSettingsKey).state;
    const views = (await readAllViews()).filter(({ id }) => id !== ownId);
    const search = { query, views, formats, now: new Date() };
    found(findInlineActions(search));
    const named = query ? await send('QueryDate', { query }) : undefined;
    if (named?.kind === 'success') {
      const { date, includeTime } = named.value;
      found(findInlineActions({ ...search, named: { date: new Date(date), includeTime } }));
    }
  };
