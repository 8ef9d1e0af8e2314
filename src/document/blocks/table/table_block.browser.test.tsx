/*
 * Runs tables in a real editor on a browser page and checks the document, the rows in the DOM and
 * the places and widths of cells. Tests open an editor with showEditor, change or scroll it, give
 * React time to draw, and only then read the page. Documents are compared as JSON strings, so that
 * a stray change in an attribute counts too. The editor is closed at the end, as queries such as
 * that for rows search the whole page.
 */
import { flushSync } from 'react-dom';
import { expect, test, vi } from 'vitest';
import { seeded } from '~/base/testing/chance.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { nextFrame, showEditor } from '~/editor/services/testing/show_editor.tsx';
import { table } from '~/editor/services/testing/stored_blocks.ts';
import { StoredDocument } from '../../session/testing/stored_document.ts';
import { TableEdit, type TableLine } from './table_edit.ts';

const textsIn = (rows: Iterable<Element>) =>
  [...rows].map((row) => [...row.querySelectorAll('[role="cell"]')].map((cell) => cell.textContent));

/** The words of each place, by what the cells say of themselves. Fails when two have one place, or one has none. */
function textsOf({ document }: Pick<EditorState, 'document'>): string[][] {
  const stored = document.root.children.find(({ type }) => type === 'table');
  if (!stored) return [];
  const { colsLen, rowsLen } = stored.attributes as { colsLen: number; rowsLen: number };
  // Null marks a place that no cell has claimed, unlike "", which is a cell without words.
  const texts = Array.from({ length: rowsLen }, () => Array<string | null>(colsLen).fill(null));
  for (const { attributes, children } of stored.children) {
    const { colPosition, rowPosition } = attributes as { colPosition: number; rowPosition: number };
    // A column beyond colsLen reads as undefined, which is not null either, so a cell out of range
    // fails here too.
    expect(texts[rowPosition]![colPosition], 'one cell for each place').toBeNull();
    texts[rowPosition]![colPosition] = children[0]!.delta!.toPlainText();
  }
  expect(texts.flat(), 'a cell for each place').not.toContain(null);
  return texts as string[][];
}

test('whatever is done with rows and columns, screen, document and core have one cell for each place', () => {
  const random = seeded();
  const upTo = (limit: number) => Math.floor(random() * limit);
  const { state, close } = showEditor([table(['a1', 'a2', 'a3'], ['b1', 'b2', 'b3']), paragraph('below')]);
  const stored = new StoredDocument(state);
  let transactions = 0;
  state.transactionStream.subscribe(({ time }) => time === 'after' && transactions++);
  const steps: string[] = [];

  for (let step = 0; step < 80; step++) {
    const node = state.document.root.children.find(({ type }) => type === 'table');
    const before = JSON.stringify(state.document.toJson());
    const direction = random() < 0.5 ? 'row' : 'col';
    // Without a table both lengths are undefined and the index is NaN, but then the kind is 7,
    // undo or redo, which needs neither.
    const { colsLen, rowsLen } = (node?.attributes ?? {}) as { colsLen: number; rowsLen: number };
    const count = direction === 'row' ? rowsLen : colsLen;
    const line: TableLine = { direction, index: upTo(count) };
    transactions = 0;
    // Kinds 0 to 2 add a line, 5 and 6 remove one. With more than 6 lines there is also 8, which
    // removes too: three of nine then grow the table and three shrink it. Once the table is gone,
    // only undo and redo are left, which can bring it back.
    const kind = node ? upTo(count > 6 ? 9 : 8) : 7;
    if (kind < 2) TableEdit.add(state, node!, { direction, index: upTo(count + 1) });
    else if (kind === 2) TableEdit.duplicate(state, node!, line);
    else if (kind === 3) TableEdit.clearContent(state, node!, line);
    else if (kind === 4) TableEdit.setBackgroundColor(state, node!, line, `0xff00000${upTo(9)}`);
    else if (kind === 7 && random() < 0.7) state.undoManager.undo();
    else if (kind === 7) state.undoManager.redo();
    else TableEdit.remove(state, node!, line);
    steps.push(`${kind} ${direction} ${line.index}`);

    // Draws what React still has waiting, or the page could show the table of the step before.
    flushSync(() => {});
    const texts = textsOf(state);
    expect(textsIn(document.querySelectorAll('[role="row"]')), steps.join(', ')).toEqual(texts);
    expect(textsOf({ document: stored.reopen() })).toEqual(texts);
    expect(transactions).toBeLessThan(2);
    // After a step that changed nothing, undo would take back an earlier one, and the document
    // would not be as it was before this step.
    if (kind === 7 || transactions === 0) continue;
    const after = JSON.stringify(state.document.toJson());
    state.undoManager.undo();
    expect(JSON.stringify(state.document.toJson())).toBe(before);
    // Redo also puts the step back for the next round, so that the table goes on changing.
    state.undoManager.redo();
    expect(JSON.stringify(state.document.toJson())).toBe(after);
  }
  close();
});

test('looking at a long table changes nothing, and draws only what is near the screen at once', async () => {
  // TableBody puts ceil(100 / 3) = 34 rows of three cells in a section, so the limit of 100 rows
  // leaves room for two full sections.
  const texts = Array.from({ length: 200 }, (_, index) => `${index}`);
  const { place, state, close } = showEditor([table(texts, texts, texts), paragraph('below')]);
  const changed = vi.fn();
  state.transactionStream.subscribe(changed);
  const before = JSON.stringify(state.document.toJson());
  expect(document.querySelectorAll('[role="row"]').length).toBeLessThan(100);
  const scroller = [...place.querySelectorAll('*')].find((element) => element.scrollHeight > 5000)!;
  for (const part of [0.3, 0.7, 1]) {
    scroller.scrollTop = part * scroller.scrollHeight;
    await nextFrame();
  }
  await expect.poll(() => document.querySelectorAll('[role="row"]').length).toBe(200);
  expect(changed).not.toHaveBeenCalled();
  expect(JSON.stringify(state.document.toJson())).toBe(before);
  close();
});

test('a swipe that scrolls the page leaves a column as wide as it was', async () => {
  const { state, close } = showEditor([table(['a'], ['b'])]);
  state.selection = caretAt([0, 0, 0]);
  await nextFrame();
  const handle = document.querySelector('[data-handle="width"]')!;
  const before = JSON.stringify(state.document.toJson());
  const point = (type: string, clientX: number) =>
    handle.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX, bubbles: true }));
  // These events are made by hand, so the browser knows no active pointer 1, and the real method
  // would throw.
  vi.spyOn(Element.prototype, 'setPointerCapture').mockReturnValue();
  // The cancelled drag goes first: the finished one changes the document, which from then on
  // differs from before whatever a cancel does.
  for (const [end, isWider] of [
    ['pointercancel', false],
    ['pointerup', true],
  ] as const) {
    point('pointerdown', 100);
    point('pointermove', 130);
    point(end, 130);
    expect(JSON.stringify(state.document.toJson()) !== before).toBe(isWider);
  }
  close();
});

test.each([
  ['beneath Hebrew words', [paragraph('שלום'), table(['Email'], ['b'])], 'rtl'],
  ['of Hebrew words', [table([''], ['שלום'])], 'rtl'],
  ['of Hebrew words beneath others', [paragraph('Words'), table(['שלום'], ['b'])], 'rtl'],
  ['without any words', [table(['1'], ['2'])], 'ltr'],
])('in an English app the columns of a table %s run as its reader does', (_, blocks, direction) => {
  const { close } = showEditor(blocks);
  const cells = [...document.querySelectorAll('[role="cell"]')].map((cell) => cell.getBoundingClientRect().x);
  expect(cells[0]! < cells[1]! ? 'ltr' : 'rtl').toBe(direction);
  close();
});

test('the columns turn with their own names when these run to the left, or else with the words right above them', async () => {
  // Digits have no direction and the paragraph above is empty, so the columns start out as the
  // layout runs.
  const { state, close } = showEditor([paragraph(''), table(['1'], ['2'])]);
  const direction = () => {
    const [first, second] = document.querySelectorAll('[role="cell"]');
    return first!.getBoundingClientRect().x < second!.getBoundingClientRect().x ? 'ltr' : 'rtl';
  };
  const write = async (path: number[], text: string) => {
    const transaction = createTransaction(state);
    const node = state.document.nodeAtPath(path)!;
    transaction.replaceText(node, 0, node.delta!.length, text);
    state.apply(transaction);
    await nextFrame();
  };
  expect(direction()).toBe('ltr');
  await write([1, 0, 0], 'שם');
  expect(direction()).toBe('rtl');
  await write([0], 'Words');
  expect(direction()).toBe('rtl');
  await write([1, 0, 0], 'Name');
  expect(direction()).toBe('ltr');
  await write([0], 'מילים');
  expect(direction()).toBe('rtl');
  const transaction = createTransaction(state);
  // The new paragraph takes place 1 and moves the table to 2. It now stands right above, so the
  // Hebrew one further up no longer counts.
  transaction.insertNode([1], paragraphNode({ text: 'More words' }));
  state.apply(transaction);
  await nextFrame();
  expect(direction()).toBe('ltr');
  close();
});

test('a column has room for its name and its numbers, unless they are longer than people’s are', () => {
  // By leastWidths, "Wednesday" needs 9 * 11 + 18 = 117 pixels and the date 10 * 9.5 + 18 = 113.
  // The word of 34 letters and the code of 16 digits are longer than 14 and ask for nothing.
  // "Donaudampf" is not in the first row, and below that only numbers count.
  const columns = [
    ['Mo', '1'],
    ['Wednesday', ''],
    ['Donaudampfschifffahrtsgesellschaft', 'Donaudampf'],
    ['', '12/31/2031'],
    ['', '0123456789012345'],
  ];
  // Twenty more columns take up the room. A few alone would share it, which could hide how much
  // they need.
  const { state, close } = showEditor([table(...columns, ...Array(20).fill(['', '']))]);
  const widths = () =>
    [...document.querySelectorAll('[role="cell"]')].slice(0, 5).map((cell) => cell.clientWidth);
  const [short, usual, long, date, code] = widths();
  expect(usual).toBeGreaterThan(short! + 20);
  expect(date).toBeGreaterThan(short! + 20);
  expect([long, code]).toEqual([short, short]);
  const transaction = createTransaction(state);
  // The longest word counts, not the whole name: "Tomorrow" needs 8 * 11 + 18 = 106 pixels.
  transaction.insertText(state.getNodeAtPath([0, 0, 0])!, 0, 'Tomorrow and ');
  state.apply(transaction);
  flushSync(() => {});
  expect(widths()[0]).toBeGreaterThan(short!);
  close();
});
