import type { Plugin } from 'vite';

/**
 * Fails the build when a chunk imports a worker's entry file: WebKit would run that file a second time, and the worker
 * would answer everything twice. `preserveSignature: 'strict'` keeps shared code out of the entry file.
 */
export const workersStartOnce = (): Plugin => ({
  name: 'workers-start-once',
  generateBundle(_, bundle) {
    const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
    const isWorker = ({ isEntry, facadeModuleId }: (typeof chunks)[number]) =>
      isEntry && !facadeModuleId?.endsWith('.html');
    for (const { fileName } of chunks.filter(isWorker)) {
      const importer = chunks.find(({ imports, dynamicImports }) =>
        [...imports, ...dynamicImports].includes(fileName),
      );
      if (importer) this.error(`${importer.fileName} imports ${fileName}, which a worker starts with.`);
    }
  },
});
