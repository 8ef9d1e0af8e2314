import { disconnect } from '~/bridge/connection.ts';
import { leaveUnsaved, putUnsavedAside, takeUnsavedBack } from '~/bridge/unsaved/unsaved.ts';
import { dropCore } from '../core_worker.ts';
import { storeTurn } from './store_turn.ts';

/** Sees to it that nothing typed ends with the page, and that a page which is only kept by the browser holds no store. */
export function followPageLife(restart: () => void): void {
  document.addEventListener('visibilitychange', () => {
    // Many phones end a page in the background without another word.
    if (document.hidden) putUnsavedAside();
    else takeUnsavedBack();
  });
  addEventListener('pagehide', ({ persisted }) => {
    if (persisted) letGoAtOnce();
    else putUnsavedAside();
  });
  addEventListener('pageshow', ({ persisted }) => {
    if (persisted) restart();
  });
}

/**
 * The browser keeps the page for the way back, and may stop its worker in the middle of a call: the store would then
 * be locked for every other page, for good. So the worker ends here, and the page begins anew when it is back.
 */
export function letGoAtOnce(): void {
  leaveUnsaved();
  storeTurn.end();
  dropCore();
  disconnect();
}
