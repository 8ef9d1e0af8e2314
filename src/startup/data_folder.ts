import { getApplicationDataDirectory } from '~/bridge/core_initialisation.ts';
import { getIntegrationMode } from './integration_mode.ts';

/**
 * The app's own folder in the browser's private file system. The stored pages are found by it, so it
 * never changes.
 */
export const supportFolder = '/nuvex';

/** Where the pages are kept. In a browser nobody can choose another folder. */
export const dataFolder = (): string => getApplicationDataDirectory(supportFolder, getIntegrationMode());
