import type { Plugin } from 'vite';

/** Answers 404 for files of the build that are missing, as those of older versions. Other addresses open the app. */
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
