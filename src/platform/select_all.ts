/** Selects what a field holds as it gets the focus, so that the first letter takes its place. */
export function selectAll(field: HTMLInputElement): void {
  field.select();
  // Safari then sets the caret where the press was that brought the focus. The next press is for the caret.
  const press = new AbortController();
  const { signal } = press;
  field.addEventListener('mousedown', () => press.abort(), { signal });
  field.addEventListener(
    'mouseup',
    (event) => {
      press.abort();
      const selected = field.selectionEnd! - field.selectionStart!;
      // Somebody may have drawn over a part of it.
      if (selected > 0 && selected < field.value.length) return;
      field.select();
      event.preventDefault();
    },
    { signal },
  );
}
