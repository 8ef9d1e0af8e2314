/*
 * Builds the HTML files of a folder with Vite into a temporary folder and serves them on this
 * machine. The caller gets the address and has to call `close` in the end, which stops the server
 * and removes the temporary folder.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import react from '@vitejs/plugin-react';
import { build, preview } from 'vite';
import { alias } from '../vite.shared.ts';

/** Builds the pages of a folder in here as they would go to people, and serves them. */
export async function serveBuiltPages(
  folder: string,
): Promise<{ readonly address: string; readonly close: () => Promise<void> }> {
  const root = join(import.meta.dirname, folder);
  const outDir = mkdtempSync(join(tmpdir(), `nuvex-${folder}-`));
  const input = readdirSync(root)
    .filter((name) => name.endsWith('.html'))
    .map((name) => join(root, name));
  const shared = { root, configFile: false, logLevel: 'error' } as const;
  // React picks its development or production code by this. It holds for the whole process from
  // here on.
  process.env.NODE_ENV = 'production';
  await build({
    ...shared,
    plugins: [react()],
    resolve: { alias },
    worker: { format: 'es' },
    build: { outDir, emptyOutDir: true, target: 'es2022', rollupOptions: { input } },
  });
  // Port 0 lets the system choose a free one, so the real port is read from the server afterwards.
  const server = await preview({ ...shared, build: { outDir }, preview: { port: 0, host: '127.0.0.1' } });
  const { port } = server.httpServer.address() as AddressInfo;
  return {
    address: `http://127.0.0.1:${port}`,
    close: async () => {
      await server.close();
      rmSync(outDir, { recursive: true, force: true });
    },
  };
}
