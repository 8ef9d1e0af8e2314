/** The table that both pages show. */
export const rowCount = 100_000;
export const fieldCount = 12;
export const cellText = (row: number, field: number): string => `Row ${row}, field ${field}`;

/** Notes how long it took from `start` until the first row is on the screen, or another text. */
export function timeFirstRows(start: () => number, text = cellText(0, 0)): void {
  const look = () => {
    if (!document.body.textContent.includes(text)) return void requestAnimationFrame(look);
    const painted = new MessageChannel();
    painted.port1.onmessage = () => {
      document.body.dataset.opened = String(performance.now() - start());
    };
    painted.port2.postMessage(null);
  };
  requestAnimationFrame(look);
}
