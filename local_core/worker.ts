import { serveCore } from '~/bridge/protocol/core_channel.ts';
import { loadSqlite } from './store/sqlite.ts';

// By far the largest part is on its way first: the engine. The core's own program comes meanwhile.
loadSqlite();
serveCore(
  self,
  import('./device_core.ts').then(({ deviceCore }) => deviceCore),
);
