/*
 * Serves a cloud core to whoever talks to this worker.
 */
import { serveCore } from '~/bridge/protocol/core_channel.ts';
import { workerHost } from '../local_core/hosts/worker_host.ts';
import { CloudCore } from './core/cloud_core.ts';

serveCore(self, new CloudCore(workerHost));
