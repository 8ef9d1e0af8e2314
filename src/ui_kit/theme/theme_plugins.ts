import { logWarning } from '~/bridge/log.ts';
import { type AppColorScheme, type AppTheme, colorSchemeFromJson } from './color_scheme.ts';

interface FolderEntry {
  readonly path: string;
  readonly isFolder: boolean;
}

/** What the device's files give to find themes that people have added. */
export interface ThemeFiles {
  applicationDocumentsFolder(): Promise<string>;
  list(folder: string): Promise<readonly FolderEntry[]>;
  readText(path: string): Promise<string>;
}

interface ThemePlugin {
  readonly name: string;
  readonly theme: AppTheme;
  readonly path: string;
}

class ThemePluginError extends Error {
  override readonly name = 'ThemePluginError';
}

const baseName = (path: string) => path.split(/[/\\]/).findLast((part) => part !== '') ?? '';

/** A theme lies in a folder "<its name>.nuvex_plugin". */
function isThemePluginFolder({ path, isFolder }: FolderEntry): boolean {
  const name = baseName(path);
  const dot = name.lastIndexOf('.');
  return isFolder && dot >= 0 && name.slice(dot).includes('nuvex_plugin');
}

/** Reads one added theme: a folder that holds a file for light and one for dark. */
export async function loadThemePlugin(files: ThemeFiles, folder: FolderEntry): Promise<ThemePlugin> {
  if (!isThemePluginFolder(folder)) {
    throw new ThemePluginError('The plugin directory must have the extension `.nuvex_plugin`.');
  }
  const entries = await files.list(folder.path);
  const holds = (end: string) => entries.some(({ path }) => baseName(path).endsWith(end));
  if (!holds('light.json') || !holds('dark.json')) {
    throw new ThemePluginError(`Could not determine the plugin type from source \`${folder.path}\`.`);
  }
  const name = baseName(folder.path).split('.')[0];
  if (!name) {
    throw new ThemePluginError(
      'The theme plugin does not adhere to the following format: `<plugin_name>.nuvex_plugin`.',
    );
  }

  const readScheme = async (mode: 'light' | 'dark'): Promise<AppColorScheme> => {
    try {
      const file = entries.find(({ path, isFolder }) => !isFolder && baseName(path).includes(`${mode}.json`));
      return colorSchemeFromJson(JSON.parse(await files.readText(file!.path)));
    } catch (cause) {
      throw new ThemePluginError(`The ${mode} theme json file is not valid.`, { cause });
    }
  };
  const theme = {
    builtIn: false,
    themeName: name,
    lightTheme: await readScheme('light'),
    darkTheme: await readScheme('dark'),
  };
  return { name, theme, path: folder.path };
}

/** The themes that people have added, in the order of their folders. A broken one is logged and left out. */
export async function pluginAppThemes(files: ThemeFiles): Promise<AppTheme[]> {
  const entries = await files.list(await files.applicationDocumentsFolder());
  const themes: AppTheme[] = [];
  for (const folder of entries.filter(isThemePluginFolder)) {
    try {
      themes.push((await loadThemePlugin(files, folder)).theme);
    } catch (error) {
      logWarning(error);
    }
  }
  return themes;
}
