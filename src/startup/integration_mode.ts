/*
 * Reports unitTest in Vite's test mode and release in every other, development included.
 */
import type { IntegrationMode } from '~/base/integration_mode.ts';

export const getIntegrationMode = (): IntegrationMode =>
  import.meta.env.MODE === 'test' ? 'unitTest' : 'release';
