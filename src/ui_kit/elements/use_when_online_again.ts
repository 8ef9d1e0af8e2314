import { useEffectEvent, useLayoutEffect } from 'react';

/** For what couldn't be loaded: the time to try again is when the device is back in the network. */
export function useWhenOnlineAgain(isMissing: boolean, tryAgain: () => void): void {
  const back = useEffectEvent(tryAgain);
  // Before it shows that something is missing, or the network could be back just before anybody listens.
  useLayoutEffect(() => {
    if (!isMissing) return;
    const listener = () => back();
    window.addEventListener('online', listener);
    return () => window.removeEventListener('online', listener);
  }, [isMissing]);
}
