const restAfterStart = 1000;

/** Resolves once the first screen is there: whatever is loaded before would only make people wait for it. */
export async function whenAtRest(): Promise<void> {
  do await new Promise((resolve) => setTimeout(resolve, restAfterStart));
  while (document.querySelector('[aria-busy], [data-waiting]'));
}
