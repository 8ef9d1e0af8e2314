/** The fields with the tasks' names. */
export const namesIn = (list: HTMLElement): HTMLTextAreaElement[] => [...list.querySelectorAll('textarea')];

/** Whoever asks for another task while the last one waits for its name has it already. */
export function goToUnnamed(list: HTMLElement): boolean {
  const last = namesIn(list).at(-1);
  if (!last || last.value.trim()) return false;
  last.focus();
  return true;
}
