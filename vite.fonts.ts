import type { Plugin } from 'vite';

/**
 * Style sheets of packages name each font in three formats. Each browser that runs the app reads the smallest,
 * and whatever is in the build is kept on every device.
 */
export const onlyWoff2 = (): Plugin => ({
  name: 'only-woff2',
  apply: 'build',
  enforce: 'pre',
  transform: {
    filter: { id: /\/node_modules\/.*\.css$/ },
    handler: (css) => css.replace(/,\s*url\([^)]*\)\s*format\(["'](?:woff|truetype)["']\)/g, ''),
  },
});
