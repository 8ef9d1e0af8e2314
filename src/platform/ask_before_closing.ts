/** Has the browser ask before the page closes, until the answer is called. Node has no pages. */
export function askBeforeClosing(): () => void {
  const ask = (event: Event) => event.preventDefault();
  globalThis.addEventListener?.('beforeunload', ask);
  return () => globalThis.removeEventListener?.('beforeunload', ask);
}

/** The same until something is done. */
export const askWhile = <Value>(doing: Promise<Value>): Promise<Value> => doing.finally(askBeforeClosing());
