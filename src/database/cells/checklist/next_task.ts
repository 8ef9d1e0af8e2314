/** For buttons: whoever is writing a task goes on writing it. */
export const leaveFocus = (event: { preventDefault: () => void }): void => event.preventDefault();

/** Whoever asks for another task while the last one waits for its name has it already. */
export function goToUnnamed(list: HTMLElement): boolean {
  const last = [...list.querySelectorAll('input')].at(-1);
  if (!last || last.value.trim()) return false;
  last.focus();
  return true;
}
