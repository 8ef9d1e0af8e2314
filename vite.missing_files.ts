import type { Plugin } from 'vite';

/**
 * Answers 404 for missing files of the build, such as those of an older version. All other unknown addresses open the
 * app.
 */
export const missingFiles = (): Plugin => ({
  name: 'missing-files',
  // The returned function runs after the server has looked for a file.
  configurePreviewServer: (server) => () => {
    server.middlewares.use((request, response, next) => {
      if (request.originalUrl?.startsWith('/assets/')) response.writeHead(404).end();
      else next();
    });
  },
});
