import { loadFurtherFeatures } from './features.ts';
import { workerHost } from './hosts/worker_host.ts';
import { LocalCore } from './local_core.ts';

/** The core of this device, as its worker serves it. */
export const deviceCore = new LocalCore(workerHost);

// By then the first page is there. Whoever then loses the network still has all of the core.
setTimeout(() => void loadFurtherFeatures().catch(() => {}), 3000);
