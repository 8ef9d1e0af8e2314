/*
 * Drops pictures on an editor in a real browser and waits for the blocks that come of it. The
 * handlers sit on a separate element beside the editor, and the drop's coordinates alone decide
 * the line. One test drops files, the other the HTML that stands in for a file.
 */
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { caretAt } from '~/editor/core/selection.ts';
import { showEditor } from '~/editor/services/testing/show_editor.tsx';
import { block } from '~/editor/services/testing/stored_blocks.ts';
import { takesPictures } from './dropped_pictures.ts';

test('pictures that are dropped on a line stand below it, in their order, though somebody writes on elsewhere', async () => {
  const { state, geometry, close } = showEditor([block('paragraph', 'Above'), block('paragraph', 'Below')]);
  const place = document.body.appendChild(document.createElement('div'));
  const root = createRoot(place);
  // Rendered synchronously, so the element with the handlers is there when the event is sent to
  // it.
  flushSync(() => root.render(<div {...takesPictures(state)} />));
  const files = new DataTransfer();
  // The widths tell the pictures apart: 3 by 2 gives the ratio 1.5, and 4 by 2 gives 2.
  for (const width of [3, 4]) {
    const canvas = new OffscreenCanvas(width, 2);
    canvas.getContext('2d')!.fillRect(0, 0, width, 2);
    files.items.add(new File([await canvas.convertToBlob()], 'room.png', { type: 'image/png' }));
  }
  // Offset 2 lies inside the word, yet the pictures must land below the line and leave "Above" in
  // one piece.
  const { left, top } = geometry.caretRect({ path: [0], offset: 2 })!;
  const drop = { clientX: left, clientY: top + 5, dataTransfer: files, bubbles: true, cancelable: true };
  // dispatchEvent returns false once a handler has called preventDefault, which works only on a
  // cancelable event. Without that call the browser would open the files itself.
  const isLeftToBrowser = place.firstElementChild!.dispatchEvent(new DragEvent('drop', drop));
  expect(isLeftToBrowser).toBe(false);
  // One can write on.
  expect(document.activeElement?.tagName).toBe('TEXTAREA');
  // Moves the caret to the end of "Below" while the pictures are still being read. They must stay
  // with the line they were dropped on.
  state.selection = caretAt([1], 5);
  // A line shows as its text, a picture as its ratio, so one list checks both place and order.
  const blocks = () =>
    state.document.root.children.map(({ delta, attributes }) => delta?.toPlainText() ?? attributes.ratio);
  await expect.poll(blocks).toEqual(['Above', 1.5, 2, 'Below']);
  root.unmount();
  place.remove();
  close();
});

test('a picture of a page that comes as what is written there stands below the line, too', async () => {
  const { state, geometry, close } = showEditor([block('paragraph', 'Above')]);
  const place = document.body.appendChild(document.createElement('div'));
  const root = createRoot(place);
  flushSync(() => root.render(<div {...takesPictures(state)} />));
  // No files here: the special type is what makes the handler read the HTML, and its own value
  // isn't used.
  const dataTransfer = new DataTransfer();
  dataTransfer.setData('application/x-moz-file-promise', '');
  dataTransfer.setData('text/html', '<img src="https://example.com/soup.jpg">');
  const { left, top } = geometry.caretRect({ path: [0], offset: 5 })!;
  const drop = { clientX: left, clientY: top + 5, dataTransfer, bubbles: true, cancelable: true };
  place.firstElementChild!.dispatchEvent(new DragEvent('drop', drop));
  // The picture is known by its address, and the paragraph, which has none, by its type.
  const blocks = () => state.document.root.children.map(({ type, attributes }) => attributes.url ?? type);
  await expect.poll(blocks).toEqual(['paragraph', 'https://example.com/soup.jpg']);
  root.unmount();
  place.remove();
  close();
});
