const isText = (element: Element | null): boolean => element?.matches('input, textarea') ?? false;

let written: Promise<void> | undefined;

/** Resolves once somebody has written something and left it: nothing then interrupts them. */
export function whenWordsAreWritten(): Promise<void> {
  written ??= new Promise((resolve) => {
    const listening = new AbortController();
    const { signal } = listening;
    let hasWritten = false;
    document.addEventListener('input', () => (hasWritten = true), { signal });
    document.addEventListener(
      'focusout',
      () =>
        // By then the focus is where it goes, perhaps in the next text.
        setTimeout(() => {
          if (!hasWritten || isText(document.activeElement)) return;
          listening.abort();
          resolve();
        }),
      { signal },
    );
  });
  return written;
}
