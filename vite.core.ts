import type { Plugin } from 'vite';

const localCore = 'local_core/worker.ts';

/**
 * Builds the core's worker together with the screens, so that what both need is loaded only once.
 * index.html names the local core's program. Here the name is put in that the build gave it, or that of another core.
 */
export function coreProgram(): Plugin {
  let program = localCore;
  let isBuild = false;
  return {
    name: 'core-program',
    configResolved({ env, command }) {
      program = env.VITE_CLOUD_CORE || localCore;
      isBuild = command === 'build';
    },
    buildStart() {
      if (!isBuild) return;
      this.emitFile({ type: 'chunk', id: program, name: 'core', preserveSignature: 'strict' });
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        if (!bundle) return html.replace(localCore, program);
        const chunk = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === 'core');
        if (!chunk) throw new Error(`The build made nothing of ${program}.`);
        return html.replace(localCore, chunk.fileName);
      },
    },
  };
}
