import type { CloudServer } from '../../cloud_stand_in/server/cloud_server.ts';
import { account } from './account.ts';
import { boards } from './boards.ts';
import { calendars } from './calendars.ts';
import { cells } from './cells.ts';
import { dates } from './dates.ts';
import { failures } from './failures.ts';
import { fields } from './fields.ts';
import { grids, gridsInTexts } from './grids.ts';
import { home } from './home.ts';
import { covers, icons } from './icons_and_covers.ts';
import { ownServer } from './own_server.ts';
import { pages } from './pages.ts';
import { reminders } from './reminders.ts';
import { rows } from './rows.ts';
import { settings } from './settings.ts';
import { signIn } from './sign_in.ts';
import type { Visit } from './visit.ts';
import * as writing from './writing.ts';

/**
 * Every screen of the app, in walks that begin with the first start. Whoever adds a screen, a sheet or a menu lets a
 * chapter stop at it: it is then seen by all who look for faults, in every size, colour and language.
 */
export const chapters: Readonly<Record<string, (visit: Visit) => Promise<void>>> = {
  home,
  boards,
  calendars,
  rows,
  grids,
  gridsInTexts,
  fields,
  cells,
  dates,
  ...writing,
  pages,
  settings,
  icons,
  covers,
  reminders,
  failures,
};

/** Those that only a build with accounts has. Each walk gets a cloud of its own. */
export const accountChapters: Readonly<Record<string, (visit: Visit, server: CloudServer) => Promise<void>>> =
  { signIn, account, ownServer };
