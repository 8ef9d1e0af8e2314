import { serveCore } from '~/bridge/protocol/core_channel.ts';
import { loadFurtherFeatures } from './features.ts';
import { workerHost } from './hosts/worker_host.ts';
import { LocalCore } from './local_core.ts';
import { loadSqlite } from './store/sqlite.ts';

// The page needs its own time to get ready, and the engine is then there.
loadSqlite();
serveCore(self, new LocalCore(workerHost));
// By then the first page is there. Whoever then loses the network still has all of the core.
setTimeout(() => void loadFurtherFeatures().catch(() => {}), 3000);
