export const asked = (name: string) => Number(new URLSearchParams(location.search).get(name));

/** The same text for every page that is measured. The address says how much of it. */
export const lines = Array.from(
  { length: asked('blocks') },
  (_, index) => `Paragraph ${index} with a few words in it, and then some more of them.`,
);

const codeLines = Array.from(
  { length: asked('code') },
  (_, index) => `  if (boxes[${index}].room === 'kitchen') count += ${index};`,
);

/** Below the text stands a block with so many lines of code. */
export const code = codeLines.length
  ? [
      {
        type: 'code',
        data: { language: 'javascript', delta: [{ insert: codeLines.join('\n') }] },
      },
    ]
  : [];

const columns = Array.from({ length: 10 }, (_, colPosition) => colPosition);
const rows = Array.from({ length: asked('rows') }, (_, rowPosition) => rowPosition);

/** Above the text stands a table of ten columns and so many rows. */
export const table = rows.length
  ? [
      {
        type: 'table',
        data: { colsLen: columns.length, rowsLen: rows.length },
        children: columns.flatMap((colPosition) =>
          rows.map((rowPosition) => ({
            type: 'table/cell',
            data: { colPosition, rowPosition },
            children: [
              { type: 'paragraph', data: { delta: [{ insert: `Box ${rowPosition}, ${colPosition}` }] } },
            ],
          })),
        ),
      },
    ]
  : [];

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
