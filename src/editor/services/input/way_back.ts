/**
 * Lets Shift+Tab lead on past the text's field after Escape. The field stands before the text, and would have the focus
 * again at once. It is a stop as before as soon as somebody is elsewhere.
 */
export function passOnWayBack(field: HTMLElement): void {
  const way = new AbortController();
  const { signal } = way;
  const end = () => {
    field.tabIndex = 0;
    way.abort();
  };
  field.tabIndex = -1;
  document.addEventListener('pointerdown', end, { signal, capture: true });
  document.addEventListener(
    'keydown',
    ({ key, shiftKey }) => {
      if (key === 'Tab' && !shiftKey) end();
    },
    { signal, capture: true },
  );
  document.addEventListener(
    'focusin',
    ({ target }) => {
      const place = field.compareDocumentPosition(target as Node);
      if (target === field || place & Node.DOCUMENT_POSITION_PRECEDING) end();
    },
    { signal },
  );
}
