import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Plugin } from 'vite';

/**
 * The hashes allow the inline scripts of index.html. Pages show pictures from any site, which a nameless worker
 * fetches. Safari pastes pictures as `blob:` addresses. The cloud reports changes through a web socket.
 */
const policy = (scriptHashes: readonly string[], hasCloud: boolean): string =>
  [
    "default-src 'none'",
    ["script-src 'self' 'wasm-unsafe-eval'", ...scriptHashes].join(' '),
    "style-src 'self' 'unsafe-inline'",
    "img-src 'self' data: blob: https: http:",
    "font-src 'self'",
    `connect-src 'self' blob: https: http:${hasCloud ? ' wss: ws:' : ''}`,
    "worker-src 'self' data:",
    "manifest-src 'self'",
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ');

const hash = (script: string) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`;

/** Lets only the app's own scripts run. The page says so itself, so that it holds on every server. */
export function contentSecurityPolicy(): Plugin {
  let hasCloud = false;
  return {
    name: 'content-security-policy',
    configResolved({ env }) {
      hasCloud = !!env.VITE_CLOUD_CORE;
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        // The developer's server puts in scripts of its own.
        if (!bundle) return html;
        const hashes = Array.from(html.matchAll(/<script>(.*?)<\/script>/gs), ([, script]) => hash(script!));
        const meta = `<meta http-equiv="Content-Security-Policy" content="${policy(hashes, hasCloud)}" />`;
        return html.replace('<meta charset="utf-8" />', `$&\n    ${meta}`);
      },
    },
    /** Only a header can keep other sites from showing the app in a frame. */
    configurePreviewServer({ config, middlewares }) {
      const html = readFileSync(resolve(config.root, config.build.outDir, 'index.html'), 'utf8');
      const [, ownPolicy] = html.match(/"Content-Security-Policy" content="(.*?)"/)!;
      middlewares.use((_, response, next) => {
        response.setHeader('Content-Security-Policy', `${ownPolicy}; frame-ancestors 'none'`);
        next();
      });
    },
  };
}
