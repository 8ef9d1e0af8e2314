import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { preview } from 'vite';

const root = join(import.meta.dirname, '..');

/** Most builds name the pages of their makers, and offer photos. */
const usual = {
  VITE_NEW_ISSUE_PAGE: 'https://makers.example/velquist/issues/new',
  VITE_COMMUNITY_CHAT: 'https://makers.example/chat',
  VITE_PRIVACY_POLICY: 'https://makers.example/privacy',
  VITE_TERMS: 'https://makers.example/terms',
  VITE_CODE_PAGE: 'https://makers.example/velquist',
  VITE_NEWSLETTER: 'https://makers.example/newsletter',
  VITE_STOCK_PHOTO_URL: 'https://photos.example/',
  VITE_STOCK_PHOTO_KEY: 'key',
} satisfies NodeJS.ProcessEnv;

export interface BuiltApp {
  readonly address: string;
  /** Holds the files that are served. */
  readonly folder: string;
  close(): Promise<void>;
}

/**
 * Builds the app as it goes to people, and serves it on that port, or on a free one. `named` are the variables that
 * tell a build more.
 */
export async function serveBuiltApp(port = 0, named: NodeJS.ProcessEnv = {}): Promise<BuiltApp> {
  const folder = mkdtempSync(join(tmpdir(), 'nuvex-app-'));
  buildInto(folder, named);
  const server = await preview({
    root,
    logLevel: 'error',
    build: { outDir: folder },
    preview: { port, strictPort: port !== 0, host: '127.0.0.1' },
  });
  return {
    address: server.resolvedUrls!.local[0]!.replace(/\/$/, ''),
    folder,
    close: async () => {
      await server.close();
      rmSync(folder, { recursive: true, force: true });
    },
  };
}

function buildInto(folder: string, named: NodeJS.ProcessEnv): void {
  const vite = join(root, 'node_modules/vite/bin/vite.js');
  execFileSync(
    process.execPath,
    [vite, 'build', '--outDir', folder, '--emptyOutDir', '--logLevel', 'error', '--bypass-lock'],
    { cwd: root, stdio: 'inherit', env: { ...process.env, NODE_ENV: 'production', ...usual, ...named } },
  );
}
