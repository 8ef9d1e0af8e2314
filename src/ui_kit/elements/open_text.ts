/** Whether an event comes from a text that is being edited. There fingers and keys select and write, and menus are the text's own. */
export function isInOpenText({ target }: { readonly target: EventTarget }): boolean {
  const field = (target as Element).closest('input, textarea, [contenteditable]');
  return field !== null && field === document.activeElement;
}
