import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { alias, crossOriginIsolation } from './vite.shared.ts';

export default defineConfig({
  plugins: [react()],
  resolve: { alias },
  server: { headers: crossOriginIsolation },
  preview: { headers: crossOriginIsolation },
  worker: { format: 'es' },
  build: { target: 'es2022', sourcemap: true },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
});
