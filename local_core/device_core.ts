import { loadFurtherFeatures } from './features.ts';
import { workerHost } from './hosts/worker_host.ts';
import { LocalCore } from './local_core.ts';

/** The core of this device, as its worker serves it. */
export const deviceCore = new LocalCore(workerHost);

// Loads the rest of the core once the first page is there, so that it also works without a network later.
setTimeout(() => void loadFurtherFeatures().catch(() => {}), 3000);
