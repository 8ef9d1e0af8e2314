/*
 * Times pasting, opening and typing in one long document, with the core in its worker. The
 * function given to `inCoreBrowser` runs in the page, so it builds all it needs itself or takes it
 * from the window. It returns plain lists of times, and the medians are taken out here.
 */
import { inCoreBrowser } from './core_browser.ts';
import { type Measurement, median } from './measurement.ts';

/** The core with a document of 10,000 paragraphs. */
export default async function measureDocument(): Promise<Measurement[]> {
  const times = await inCoreBrowser(async () => {
    const core = new window.WorkerCore();
    await core.init('/bench');
    await core.send('SignUp', { email: 'a@b.c', password: 'x' });
    const { timed } = window;

    const { id: parentViewId } = await core.send('ReadCurrentWorkspace');
    const { id: documentId } = await core.send('CreateView', { parentViewId, name: 'Long' });
    const { pageId } = await core.send('OpenDocument', { documentId });
    const text = 'A paragraph of the usual length, which says one thing and then another, until it ends. ';
    const dataOf = (insert: string) => JSON.stringify({ delta: [{ insert }] });
    const paragraph = (id: string, prevId: string) => ({
      action: 0,
      payload: {
        block: { id, ty: 'paragraph', data: dataOf(text + id), childrenId: `${id}c` },
        parentId: pageId,
        prevId,
        textId: `${id}t`,
      },
    });
    // All actions travel in one request, so the paste is a single call with 10,000 of them.
    const apply = (actions: object[]) => core.send('ApplyAction', { documentId, actions });
    // A letter takes two calls, one for the text and one for the block's data. Each is waited for,
    // so the time covers both.
    const typeInto = async (id: string, letter: number) => {
      const delta = `[{"retain":${letter}},{"insert":"x"}]`;
      await core.send('ApplyTextDeltaEvent', { documentId, textId: `${id}t`, delta });
      await apply([{ action: 1, payload: { block: { id, data: dataOf(text + 'x'.repeat(letter)) } } }]);
    };
    const ids = Array.from({ length: 10_000 }, (_, n) => `b${n}`);

    // These run one after the other from top to bottom, and the paste has to be first, since the
    // others work on its paragraphs. Its first paragraph has no predecessor and gets an empty
    // `prevId`. The bytes for `open` are a protobuf message by hand, field 1 with a length of 12,
    // so the document's id must have exactly 12 bytes. Each new paragraph follows the one before
    // it, starting behind b5000.
    return {
      paste: await timed(1, () => apply(ids.map((id, n) => paragraph(id, ids[n - 1] ?? '')))),
      open: await timed(15, () =>
        core.sendBytes('OpenDocument', new Uint8Array([10, 12, ...new TextEncoder().encode(documentId)])),
      ),
      openAndDecode: await timed(15, () => core.send('OpenDocument', { documentId })),
      letter: await timed(200, (n) => typeInto('b5000', n)),
      enter: await timed(200, (n) => apply([paragraph(`n${n}`, n > 0 ? `n${n - 1}` : 'b5000')])),
    };
  });
  return [
    { name: 'open a document of 10,000 paragraphs', value: median(times.open), unit: 'ms' },
    { name: 'the same, decoded by the app', value: median(times.openAndDecode), unit: 'ms' },
    { name: 'save a letter, durable', value: median(times.letter), unit: 'ms' },
    { name: 'save a new paragraph in its middle, durable', value: median(times.enter), unit: 'ms' },
    { name: 'save 10,000 pasted paragraphs', value: median(times.paste), unit: 'ms' },
  ];
}
