/** Today's date as a store: `useStore(today)`. It changes at midnight, also when the device was asleep then. */
export const today = {
  get state(): Date {
    const now = new Date();
    if (now.toDateString() !== day.toDateString()) day = now;
    return day;
  },

  subscribe(listener: () => void): () => void {
    if (listeners.size === 0) follow();
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
      if (listeners.size === 0) stop();
    };
  },
};

let day = new Date();
const listeners = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;
const tell = () => {
  for (const listener of [...listeners]) listener();
};

function follow(): void {
  // A timer that was set for midnight would come late by as long as the device has slept.
  timer = setInterval(tell, 60_000);
  document.addEventListener('visibilitychange', tell);
  window.addEventListener('focus', tell);
}

function stop(): void {
  clearInterval(timer);
  document.removeEventListener('visibilitychange', tell);
  window.removeEventListener('focus', tell);
}
