/*
 * Shows the app's grid page with a worker in the place of the core, and notes when the list of
 * rows arrives so that timeFirstRows can count from there. The database service and the connection
 * have to be ready before the page is rendered.
 */
import '~/ui_kit/theme/base.css';
import { createRoot } from 'react-dom/client';
import { services } from '~/base/services.ts';
import { connectTo } from '~/bridge/connection.ts';
import { connectCore } from '~/bridge/protocol/core_channel.ts';
import { OpenDatabases, openDatabasesKey } from '~/database/core/open_databases.ts';
import { GridPage } from '~/database/views/grid/grid_page.tsx';
import { StackHost } from '~/ui_kit/stack/stack_host.tsx';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { timeFirstRows } from './sample_table.ts';

applyTheme(defaultTheme, 'light');
services.register(openDatabasesKey, () => new OpenDatabases());

const worker = new Worker(new URL('./table_core.ts', import.meta.url), { type: 'module' });
let answered = 0;
// In place before the first request goes out. Shorter answers leave the time untouched.
worker.addEventListener('message', ({ data }: MessageEvent<{ bytes?: Uint8Array }>) => {
  // The list of all rows is by far the longest answer.
  if ((data.bytes?.length ?? 0) > 1_000_000) answered = performance.now();
});
connectTo(connectCore(worker, () => {}));

/**
 * Has just an id and a name; the cast hides that the other properties of a View are undefined.
 */
const view = { id: 'grid', name: 'Table' } as View;
const page = () => <GridPage view={view} />;
createRoot(document.getElementById('root')!).render(
  <StackHost table={{ routes: { '/grid.html': { page } }, missing: page }} />,
);
timeFirstRows(() => answered);
