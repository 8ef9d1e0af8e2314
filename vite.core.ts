import type { Plugin } from 'vite';

const program = 'local_core/worker.ts';

/**
 * Builds the core's worker together with the screens, so that what both need is loaded only once.
 * index.html names the worker's program; the build puts in the name that it got.
 */
export function coreProgram(): Plugin {
  return {
    name: 'core-program',
    apply: 'build',
    buildStart() {
      this.emitFile({ type: 'chunk', id: program, name: 'core' });
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const chunk = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === 'core');
        if (!chunk) throw new Error(`The build made nothing of ${program}.`);
        return html.replace(`/${program}`, `/${chunk.fileName}`);
      },
    },
  };
}
