import { join } from 'node:path';
import { ensurePackages, root } from './project.mjs';

ensurePackages();
// With --cloud there are accounts, too: on a server of this machine that stands in for a cloud.
if (process.argv.includes('--cloud')) {
  const { runnerImport } = await import('vite');
  const { module } = await runnerImport(join(root, 'cloud_stand_in/server/cloud_server.ts'), {
    configFile: false,
    logLevel: 'error',
  });
  const server = await module.CloudServer.open(Number(process.env.CLOUD_PORT ?? 5174));
  if (process.argv.includes('--confirm')) {
    server.onMail = (address, link) => console.log(`\n  An e-mail to ${address}: ${link}\n`);
  }
  process.env.VITE_CLOUD_CORE = 'cloud_stand_in/worker.ts';
  process.env.VITE_CLOUD_BASE_URL = server.address;
}
const { createServer } = await import('vite');
// Listens on all addresses, so that a forwarded port works, too.
const server = await createServer({ root, server: { host: true, port: Number(process.env.PORT ?? 5173) } });
await server.listen();
// Vite's own list has addresses of the network, too, and there the app works only over https.
console.log(`\n  Velquist is at ${server.resolvedUrls.local[0]}\n`);
server.bindCLIShortcuts({ print: true });
