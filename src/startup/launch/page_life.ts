import { putUnsavedAside, takeUnsavedBack } from '~/bridge/unsaved/unsaved.ts';

interface PageLife {
  /** Lets go of the store at once. */
  readonly letGo: () => void;
  /** Whether the core can't read or write any more, as long as this page lives. */
  readonly hasLostStore: () => Promise<boolean>;
  readonly beginAnew: () => void;
}

/**
 * Sees to it that nothing typed ends with the page. One that the browser keeps for the way back must also let go of
 * the store: its worker may be stopped in the middle of a call, and would lock every other page out for good.
 */
export function followPageLife({ letGo, hasLostStore, beginAnew }: PageLife): void {
  document.addEventListener('visibilitychange', async () => {
    // Many phones end a page in the background without another word.
    if (document.hidden) return putUnsavedAside();
    takeUnsavedBack();
    // An iPhone may take the files of a page in the background, and leave the page alive.
    if ((await hasLostStore()) && !document.hidden) beginAnew();
  });
  addEventListener('pagehide', ({ persisted }) => {
    if (persisted) letGo();
    else putUnsavedAside();
  });
  addEventListener('pageshow', ({ persisted }) => {
    if (persisted) beginAnew();
  });
}
