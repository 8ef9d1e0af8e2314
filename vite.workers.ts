import type { Plugin } from 'vite';

/**
 * Fails where a file of the build imports the one that a worker starts with. WebKit then runs that file a second time,
 * and the worker answers everything twice. `preserveSignature: 'strict'` keeps what others need out of it.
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
