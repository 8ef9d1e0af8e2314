/** The same text for every page that is measured. The address says how much of it. */
export const lines = Array.from(
  { length: Number(new URLSearchParams(location.search).get('blocks')) },
  (_, index) => `Paragraph ${index} with a few words in it, and then some more of them.`,
);

/** Calls `open` and notes how long it takes until its first picture is on the screen. */
export function timeOpening(open: () => void): void {
  const start = performance.now();
  open();
  requestAnimationFrame(() => {
    const painted = new MessageChannel();
    painted.port1.onmessage = () => {
      document.body.dataset.opened = String(performance.now() - start);
    };
    painted.port2.postMessage(null);
  });
}
