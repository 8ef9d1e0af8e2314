import type { Plugin } from 'vite';

/** An address that names no file opens the app, but a file of another version that is gone is missing. */
export const missingFiles = (): Plugin => ({
  name: 'missing-files',
  // Asked behind the files that are there.
  configurePreviewServer: (server) => () => {
    server.middlewares.use((request, response, next) => {
      if (request.originalUrl?.startsWith('/assets/')) response.writeHead(404).end();
      else next();
    });
  },
});
