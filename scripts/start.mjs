import { ensurePackages, root, runTool } from './project.mjs';

ensurePackages();
runTool('vite', ['build', '--logLevel', 'warn']);

const port = Number(process.env.PORT ?? 4173);
const { preview } = await import('vite');
try {
  // Whoever forwards a port from elsewhere reaches it, too.
  await preview({ root, logLevel: 'error', preview: { host: true, port, strictPort: true } });
} catch (error) {
  console.error(error.message);
  process.exit(1);
}
// From another device the app works only over https, so that vite's own list of addresses would mislead.
console.log(`\n  Velquist is at http://localhost:${port}\n`);
