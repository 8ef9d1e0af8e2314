import { fileURLToPath } from 'node:url';

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url));

/** The two short roads into the tree, the same as `paths` in tsconfig.json. */
export const alias = {
  '~proto': at('./proto/generated'),
  '~': at('./src'),
};

/** Outside pages can neither open this one's window nor read its resources. */
export const crossOriginIsolation = {
  'Cross-Origin-Opener-Policy': 'same-origin',
};
