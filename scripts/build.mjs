/*
 * Makes sure of the packages, then lets Vite build the app.
 */
import { ensurePackages, runTool } from './project.mjs';

ensurePackages();
runTool('vite', ['build', '--logLevel', 'warn']);
