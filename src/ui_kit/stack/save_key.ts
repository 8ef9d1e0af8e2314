import { shortcutLetter } from '~/platform/shortcut_letter.ts';

/** All is saved as it is typed: the key for that must not offer to save the app's own files. */
export function ignoreSaveKey(): () => void {
  const pressed = (event: KeyboardEvent) => {
    const isMeant = (event.ctrlKey || event.metaKey) && !event.altKey && !event.shiftKey;
    if (isMeant && shortcutLetter(event) === 's') event.preventDefault();
  };
  window.addEventListener('keydown', pressed);
  return () => window.removeEventListener('keydown', pressed);
}
