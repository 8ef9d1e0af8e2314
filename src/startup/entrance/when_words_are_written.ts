/** Whether a text has the focus. */
export const isSomebodyWriting = (): boolean => document.activeElement?.matches('input, textarea') ?? false;

/** Resolves once somebody has written something and left it: nothing then interrupts them. */
export const whenWordsAreWritten = (): Promise<void> =>
  new Promise((resolve) => {
    const listening = new AbortController();
    const { signal } = listening;
    // Whoever is in a text already has most likely written there.
    let hasWritten = isSomebodyWriting();
    document.addEventListener('input', () => (hasWritten = true), { signal });
    document.addEventListener(
      'focusout',
      () =>
        // By then the focus is where it goes, perhaps in the next text.
        setTimeout(() => {
          if (!hasWritten || isSomebodyWriting()) return;
          listening.abort();
          resolve();
        }),
      { signal },
    );
  });
