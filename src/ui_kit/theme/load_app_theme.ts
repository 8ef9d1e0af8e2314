import { logWarning } from '~/bridge/log.ts';
import { builtInAppThemes, defaultTheme } from './built_in_themes.ts';
import type { AppTheme } from './color_scheme.ts';
import type { ThemeFiles } from './theme_plugins.ts';

/** Few people have any, so what reads them is loaded for those who do. */
const addedThemes = async (files: ThemeFiles): Promise<AppTheme[]> =>
  (await import('./theme_plugins.ts')).pluginAppThemes(files);

/** Every theme to choose from: the built-in ones, then those that people have added. */
export async function allAppThemes(files: ThemeFiles): Promise<AppTheme[]> {
  return [...builtInAppThemes, ...(await addedThemes(files))];
}

/** The theme of that name. An empty, unknown or unreadable one gives the default theme; it never fails. */
export async function loadAppTheme(name: string, files: ThemeFiles): Promise<AppTheme> {
  if (name === '') return defaultTheme;
  const isWanted = ({ themeName }: AppTheme) => themeName === name;
  const builtIn = builtInAppThemes.find(isWanted);
  if (builtIn) return builtIn;
  try {
    const added = (await addedThemes(files)).find(isWanted);
    if (added) return added;
    throw new Error(`The theme ${name} does not exist.`);
  } catch (error) {
    logWarning(error);
    return defaultTheme;
  }
}
