import { onTestFinished, vi } from 'vitest';

/** Gives the test a page under Node. The answer says whether it closes at the moment without a question. */
export function pageToClose(): () => boolean {
  const page = new EventTarget();
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page));
  onTestFinished(() => void vi.unstubAllGlobals());
  return () => page.dispatchEvent(new Event('beforeunload', { cancelable: true }));
}
