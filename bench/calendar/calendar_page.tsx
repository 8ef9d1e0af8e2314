/*
 * Shows the app's calendar page on top of a worker that answers in place of the core, and gives
 * timeFirstRows the moment at which the long answer came. Theme, database service and connection
 * are set up before the page is rendered.
 */
import '~/ui_kit/theme/base.css';
import { createRoot } from 'react-dom/client';
import { services } from '~/base/services.ts';
import { connectTo } from '~/bridge/connection.ts';
import { connectCore } from '~/bridge/protocol/core_channel.ts';
import { OpenDatabases, openDatabasesKey } from '~/database/core/open_databases.ts';
import { CalendarPage } from '~/database/views/calendar/calendar_page.tsx';
import { StackHost } from '~/ui_kit/stack/stack_host.tsx';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { timeFirstRows } from '../grid/sample_table.ts';

applyTheme(defaultTheme, 'light');
services.register(openDatabasesKey, () => new OpenDatabases());

const worker = new Worker(new URL('./calendar_core.ts', import.meta.url), { type: 'module' });
let answered = 0;
// Listens before the connection is made, so the answer can't come unnoticed. Should several
// answers exceed the size, the last one counts.
worker.addEventListener('message', ({ data }: MessageEvent<{ bytes?: Uint8Array }>) => {
  // The events come last, in the longest answer.
  if ((data.bytes?.length ?? 0) > 100_000) answered = performance.now();
});
connectTo(connectCore(worker, () => {}));

const view = { id: 'calendar', name: 'Table' } as View;
const page = () => <CalendarPage view={view} />;
createRoot(document.getElementById('root')!).render(
  <StackHost table={{ routes: { '/calendar.html': { page } }, missing: page }} />,
);
// Handed over as a function, because `answered` is still 0 when this line runs.
timeFirstRows(() => answered, 'No date');
