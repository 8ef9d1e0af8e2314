import { ensurePackages, stayWith } from './project.mjs';

ensurePackages();
stayWith('vite', ['--host', '--port', process.env.PORT ?? '5173']);
