/** Has the browser ask before the page closes, until the answer is called. Node has no pages. */
export function askBeforeClosing(): () => void {
  const ask = (event: Event) => event.preventDefault();
  globalThis.addEventListener?.('beforeunload', ask);
  return () => globalThis.removeEventListener?.('beforeunload', ask);
}

const underWay = new Set<Promise<unknown>>();

/** The same until something is done. */
export function askWhile<Value>(doing: Promise<Value>): Promise<Value> {
  const stopAsking = askBeforeClosing();
  underWay.add(doing);
  return doing.finally(() => {
    underWay.delete(doing);
    stopAsking();
  });
}

/** Resolves when all of that is done, such as a long paste. */
export async function whenAllIsDone(): Promise<void> {
  while (underWay.size > 0) await Promise.allSettled(underWay);
}
