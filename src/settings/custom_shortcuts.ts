import { logWarning } from '~/bridge/log.ts';
import type { CommandShortcutEvent } from '~/editor/services/keyboard/command_shortcut_event.ts';

/** What shortcuts.json holds: `{"commandShortcuts": [{"key": "toggle bold", "command": "ctrl+shift+b"}]}`. */
interface CustomShortcut {
  readonly key: string;
  readonly command: string;
}

/**
 * The commands with the keys that somebody has written into shortcuts.json, in the folder "shortcuts" of the
 * browser's private file system. Undefined where all have their usual ones, as after a text that can't be read.
 */
export async function customizeShortcuts(
  usual: readonly CommandShortcutEvent[],
): Promise<readonly CommandShortcutEvent[] | undefined> {
  try {
    const text = await readFile();
    return text === '' ? undefined : updateCommandShortcuts(usual, readShortcuts(text));
  } catch (error) {
    logWarning(error);
    return undefined;
  }
}

/** One that is missing is made, so that people find where to write. */
async function readFile(): Promise<string> {
  const root = await navigator.storage.getDirectory();
  const folder = await root.getDirectoryHandle('shortcuts', { create: true });
  const file = await folder.getFileHandle('shortcuts.json', { create: true });
  return (await file.getFile()).text();
}

/** Throws when the text is none of the file's kind. */
export function readShortcuts(text: string): CustomShortcut[] {
  const { commandShortcuts } = JSON.parse(text);
  return [...(commandShortcuts as Iterable<Partial<CustomShortcut>>)].map(({ key, command }) => {
    if (typeof key !== 'string') throw new TypeError('A shortcut has no key');
    return { key, command: typeof command === 'string' ? command : '' };
  });
}

/** Several commands can go by one name: each entry changes the first that hasn't got its keys yet. */
export function updateCommandShortcuts(
  usual: readonly CommandShortcutEvent[],
  custom: readonly CustomShortcut[],
): readonly CommandShortcutEvent[] {
  const shortcuts = usual.map((shortcut) => shortcut.copy());
  for (const { key, command } of custom) {
    shortcuts
      .find((shortcut) => shortcut.key === key && shortcut.command !== command)
      ?.updateCommand(command);
  }
  return shortcuts;
}
