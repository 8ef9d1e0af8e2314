import { useSyncExternalStore } from 'react';
import { flushSync } from 'react-dom';
import { Broadcast } from '~/base/broadcast.ts';

let isPrinting = false;
const changes = new Broadcast<void>();

const change = ({ type }: Event) => {
  isPrinting = type === 'beforeprint';
  // The browser waits for nobody: what isn't drawn by now won't be on paper.
  flushSync(() => changes.emit());
};

function follow(onChanged: () => void): () => void {
  // To add the same listener again changes nothing.
  for (const event of ['beforeprint', 'afterprint']) window.addEventListener(event, change);
  return changes.subscribe(onChanged);
}

/** True while the browser prints, for what stands on paper alone. */
export const useIsPrinting = (): boolean => useSyncExternalStore(follow, () => isPrinting);
