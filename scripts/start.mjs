import { ensurePackages, runTool, stayWith } from './project.mjs';

ensurePackages();
runTool('vite', ['build', '--logLevel', 'warn']);
stayWith('vite', [
  'preview',
  '--host',
  '--strictPort',
  '--bypass-lock',
  '--port',
  process.env.PORT ?? '4173',
]);
