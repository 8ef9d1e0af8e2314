import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { coreProgram } from './vite.core.ts';
import { deepLinkOffAddress } from './vite.deep_link.ts';
import { onlyWoff2 } from './vite.fonts.ts';
import { missingFiles } from './vite.missing_files.ts';
import { offlineFiles } from './vite.offline.ts';
import { contentSecurityPolicy } from './vite.policy.ts';
import { alias, crossOriginIsolation } from './vite.shared.ts';
import { workersStartOnce } from './vite.workers.ts';

/** Only the app's own fonts are everybody's. */
const isChosenFont = (file = '') =>
  /@fontsource.*woff2$/.test(file) && !/\/(poppins|roboto-mono)\//.test(file);
/** The core's worker, and what it loads later. */
const isCore = (file: string) => file.includes('core-');
/** The app's texts, or the core's, or names that a browser lacks. */
const isLanguage = (file: string) => /\/(translations|texts)\/[\w-]+\.json$|basque_dates\.ts$/.test(file);

/** What packages have for each language, such as "language-days-zh-hans", is kept where that is chosen, too. */
function chunkName(file: string): string {
  const [, days] = /chrono-node\/.*\/locales\/(?!en\/)(.+)\/index\.js$/.exec(file) ?? [];
  if (days) return `language-days-${days.replace('/', '-')}`;
  const [, emojis] = /emojibase-data\/(?!en\/)(.+)\/compact\.json$/.exec(file) ?? [];
  if (emojis) return `language-emojis-${emojis}`;
  if (isLanguage(file)) return 'language-[name]';
  return /\/local_core\/(?!worker\.ts)/.test(file) ? '[name]-core' : '[name]';
}

export default defineConfig({
  plugins: [
    react(),
    deepLinkOffAddress(),
    onlyWoff2(),
    coreProgram(),
    workersStartOnce(),
    contentSecurityPolicy(),
    offlineFiles(),
    missingFiles(),
  ],
  resolve: { alias },
  server: { headers: crossOriginIsolation },
  preview: { headers: crossOriginIsolation },
  build: {
    target: 'es2022',
    // For older browsers the build would take `:dir(rtl)` for a question of the language, not of the layout.
    cssTarget: ['chrome123', 'firefox121', 'safari17.5'],
    sourcemap: true,
    // The page may load fonts, but none that stand in a style sheet themselves.
    assetsInlineLimit: (file) => (file.endsWith('.woff2') ? false : undefined),
    // The emoji with their names are the largest files; a language's own loads when somebody picks one.
    chunkSizeWarningLimit: 800,
    // Only a page can preload; the core's worker has no document.
    modulePreload: { resolveDependencies: (_, files, { hostId }) => (isCore(hostId) ? [] : files) },
    rollupOptions: {
      // Who only wants to start the app needn't read how long the build's parts took, nor that a late import, which
      // may be there to part a circle, saves no download.
      checks: { bundlerTimings: false, ineffectiveDynamicImport: false },
      input: { main: 'index.html', service_worker: 'src/startup/offline/service_worker.ts' },
      output: {
        // The one file besides index.html that must keep its name and place.
        entryFileNames: ({ name }) =>
          name === 'service_worker' ? 'service_worker.js' : 'assets/[name]-[hash].js',
        chunkFileNames: ({ facadeModuleId, moduleIds: [first = ''] }) =>
          `assets/${chunkName(facadeModuleId ?? first)}-[hash].js`,
        assetFileNames: ({ originalFileNames: [file] }) =>
          `assets/${isChosenFont(file) ? 'font-' : ''}[name]-[hash][extname]`,
      },
    },
  },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
});
