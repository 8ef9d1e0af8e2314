import { serveCore } from '~/bridge/protocol/core_channel.ts';
import { loadSqlite } from './store/sqlite.ts';

// SQLite is by far the largest part, so it starts to load before the core's own code.
loadSqlite();
serveCore(
  self,
  import('./device_core.ts').then(({ deviceCore }) => deviceCore),
);
