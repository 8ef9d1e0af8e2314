import { useEffect, useState } from 'react';
import { useIsPrinting } from './use_is_printing.ts';

/** What waits for its turn, in the order of the page. */
const waiting = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;

/** In milliseconds. */
const pace = 300;

function takeTurn(): void {
  const [next] = waiting;
  next?.();
  if (waiting.size > 0) return;
  clearInterval(timer);
  timer = undefined;
}

function wait(begin: () => void): () => void {
  waiting.add(begin);
  timer ??= setInterval(takeTurn, pace);
  return () => void waiting.delete(begin);
}

/**
 * Whether it's time to load something that is printed (`isWanted`), though nobody has scrolled to it yet. Browsers
 * don't wait for it when they print. So computers load all of a page in advance, one thing after the other. Phones save
 * their memory, and only load it when somebody prints: then it is on paper the next time.
 */
export function useIsDue(isWanted: boolean): boolean {
  const isPrinting = useIsPrinting();
  const [isDue, setDue] = useState(false);
  if (isWanted && isPrinting && !isDue) setDue(true);
  const isAwaited = isWanted && !isDue && matchMedia('(hover: hover)').matches;
  useEffect(() => {
    if (!isAwaited) return;
    const stop = wait(() => {
      stop();
      setDue(true);
    });
    return stop;
  }, [isAwaited]);
  return isDue;
}
