import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { offlineFiles } from './vite.offline.ts';
import { alias, crossOriginIsolation } from './vite.shared.ts';

export default defineConfig({
  plugins: [react(), offlineFiles()],
  resolve: { alias },
  server: { headers: crossOriginIsolation },
  preview: { headers: crossOriginIsolation },
  worker: {
    format: 'es',
    rollupOptions: {
      output: {
        // The store's engine rarely changes: in a file of its own, an update of the app leaves it alone.
        codeSplitting: { groups: [{ name: 'engine', test: /sqlite-wasm/ }] },
      },
    },
  },
  build: {
    target: 'es2022',
    sourcemap: true,
    rollupOptions: {
      input: { main: 'index.html', service_worker: 'src/startup/offline/service_worker.ts' },
      output: {
        // The one file besides index.html that must keep its name and place.
        entryFileNames: ({ name }) =>
          name === 'service_worker' ? 'service_worker.js' : 'assets/[name]-[hash].js',
      },
    },
  },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
});
