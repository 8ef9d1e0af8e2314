import { useEffect, useEffectEvent } from 'react';

/** For what couldn't be loaded: the time to try again is when the device is back in the network. */
export function useWhenOnlineAgain(isMissing: boolean, tryAgain: () => void): void {
  const back = useEffectEvent(tryAgain);
  useEffect(() => {
    if (!isMissing) return;
    const listener = () => back();
    window.addEventListener('online', listener);
    return () => window.removeEventListener('online', listener);
  }, [isMissing]);
}
