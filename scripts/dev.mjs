import { ensurePackages, stayWith } from './project.mjs';

ensurePackages();
stayWith('vite', ['--host', '--bypass-lock', '--port', process.env.PORT ?? '5173']);
