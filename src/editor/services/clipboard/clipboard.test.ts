/*
 * Takes blocks through the whole way of the clipboard and compares the stored blocks and the
 * selection that come out. `copiedContent` makes text and HTML of a selection, `cutOut` removes
 * what was copied, and `pasteContent` puts content into an editor. Tables of cases go through
 * `copy` and `paste`, which work in fresh editors, so no case sees what another one left. A random
 * test then checks that no word is lost or moved, and the last ones type, move the caret or undo
 * while a paste is still being read.
 */
import { describe, expect, test, vi } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { Delta } from '~/editor/core/delta.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { Node, type NodeJson } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { caretAt, position, type Selection, selectionIn } from '~/editor/core/selection.ts';
import type { TextInsert } from '~/editor/core/text_operation.ts';
import { undoCommand } from '~/editor/core/undo_commands.ts';
import { plainTextOf } from '~/editor/formats/plain_text.ts';
import type { ClipboardContent } from '~/platform/clipboard.ts';
import { press, standardDispatcher } from '../../commands/testing/press_key.ts';
import { deleteSelection } from '../input/delete_selection.ts';
import { fieldValueOf, selectionOf } from '../input/field_value.ts';
import { applyTyping } from '../input/typing.ts';
import { editorWith } from '../testing/check_edit.ts';
import { block, blockWith, bullet, divider, heading, table } from '../testing/stored_blocks.ts';
import { copiedContent } from './copy_selection.ts';
import { pasteContent } from './paste_content.ts';
import { cutOut } from './put_back.ts';

const line = (text: string, ...children: NodeJson[]) => block('paragraph', text, ...children);
const blocksIn = (state: EditorState) => state.document.toJson().document.children;
/**
 * Each end is a path with an offset. The two aren't sorted, so a start that lies behind the end
 * makes a backward selection, which some cases rely on.
 */
const over = (from: [number[], number], to: [number[], number]): Selection => ({
  start: position(...from),
  end: position(...to),
});

/** Pastes in one transaction, takes it back in one step, and answers with what was there in between. */
async function paste(before: readonly NodeJson[], selection: Selection, content: ClipboardContent) {
  // The editor is new for each call, so a caller can paste the same content several times without
  // one paste meeting the other.
  const state = editorWith(before, selection);
  const transactions = vi.fn();
  // Only the reports with the time `after` count, so a transaction that is also announced at
  // another time isn't taken for two.
  state.transactionStream.subscribe(({ time }) => time === 'after' && transactions());
  await pasteContent(state, content);
  // None at all passes, too; what is ruled out is a paste in two or more transactions.
  expect(transactions.mock.calls.length).toBeLessThan(2);
  // This has to be read before the undo below, which takes the pasted blocks away again.
  const after = { blocks: blocksIn(state), caret: state.selection };
  undoCommand.handler(state);
  // A single undo must bring everything back. The other side is a fresh editor's JSON rather than
  // `before` itself, so both have been read into an editor and written out in the same way.
  expect(blocksIn(state)).toEqual(blocksIn(editorWith(before)));
  return after;
}

/**
 * The selection has to hold something that can be copied: `copiedContent` may answer with nothing,
 * and the `!` hides that until a field is read.
 */
function copy(blocks: readonly NodeJson[], selection: Selection): ClipboardContent {
  return copiedContent(editorWith(blocks, selection))!;
}

const link = { insert: 'the well', attributes: { href: 'https://example.com', font_color: '0xffdb3636' } };
const list = bullet('Pots', bullet('blue'), bullet('white'));
/**
 * Its text has 4 + 8 = 12 letters, hence the offset 12 wherever a selection below runs to the end
 * of this line.
 */
const rich: NodeJson = { type: 'paragraph', data: { delta: [{ insert: 'See ' }, link] } };

test('a list, a divider and words with links and colours come whole into the middle of a sentence', async () => {
  const content = copy([list, divider, rich], over([[0], 0], [[2], 12]));
  expect(content.text).toBe('• Pots\n    • blue\n    • white\nSee the well');
  const joined = { ...rich, data: { delta: [{ insert: 'See ' }, link, { insert: ' pour.' }] } };
  // The caret at 5 splits the sentence behind 'Wait,'. The last copied block takes up ' pour.' and
  // the child, which belonged to the line as a whole. It is the fourth block, and the caret stands
  // behind its 12 pasted letters, before the rest of the sentence.
  expect(await paste([line('Wait, pour.', line('beneath'))], caretAt([0], 5), content)).toEqual({
    blocks: [line('Wait,'), list, divider, { ...joined, children: [line('beneath')] }],
    caret: caretAt([3], 12),
  });
});

const attic = blockWith('toggle_list', 'Attic', { collapsed: true }, line('skis'));

test('the title of a folded block brings along what is folded away, but into a sentence only its words', async () => {
  // The selection covers the five letters of the title and doesn't touch the child. The plain text
  // has the title alone, yet the copied blocks have the child, too, as the paste into an empty
  // line shows.
  const state = editorWith([attic], over([[0], 0], [[0], 5]));
  const copied = copiedContent(state)!;
  expect(copied.text).toBe('Attic');
  expect((await paste([line('')], caretAt([0]), copied)).blocks).toEqual([attic]);
  // `paste` works in editors of its own, so `state` still has the whole block when it is cut
  // below.
  expect((await paste([line('My ')], caretAt([0], 3), copied)).blocks).toEqual([line('My Attic')]);
  // Cutting the title leaves what is folded away beneath it.
  cutOut(state, copied);
  expect(blocksIn(state)).toEqual([blockWith('toggle_list', '', { collapsed: true }, line('skis'))]);
});

test.each<NodeJson>([
  divider,
  { type: 'image', data: { url: 'https://x.de/a.png' } },
  { type: 'math_equation', data: { formula: 'x' } },
  { type: 'new', data: { x: 1 } },
])(
  'a block without text is copied and cut where its frame shows that the caret is there: $type',
  async (framed) => {
    // The selection is a mere caret on the block in the middle. It is enough to copy and cut that
    // block whole, while its neighbours stay.
    const state = editorWith([line('a'), framed, line('b')], caretAt([1]));
    const content = copiedContent(state)!;
    cutOut(state, content);
    expect(blocksIn(state)).toEqual([line('a'), line('b')]);
    // The block takes the place of the empty line: no blank one is left before or behind it.
    expect((await paste([line('')], caretAt([0]), content)).blocks).toEqual([framed]);
  },
);

test('what was deleted in the draft of a mail is nowhere in it', () => {
  // `table` takes columns, and the cells are counted down each column in turn: 'five' is cell 2
  // and 'failed' is cell 3, whose six letters end at the offset used below.
  const cells = table(['grade', 'remark'], ['five', 'failed']);
  const content = copy([todo('Ada has failed', false, line('twice')), cells], over([[0], 0], [[1, 3, 0], 6]));
  // Empties the text between tags, as somebody does who deletes the words of a draft and leaves
  // its elements. What remains is tags with their attributes, and no copied word may stand in
  // those either, such as in `data-in-app-json`.
  const draft = content.html!.replace(/>[^<]+</g, '><');
  // Without this check the next one would also pass if the words had never been in the HTML.
  expect(content.html).toMatch(/>.*failed/);
  expect(draft).not.toMatch(/Ada|failed|twice|grade|five/);
});

test('what was changed in the draft of a mail comes back as it is there', async () => {
  const content = copy([line('Trip on Monday'), line('Ada has failed')], over([[0], 0], [[1], 14]));
  // The text is a mere 'x', so a paste that turned from the HTML to the plain text would be
  // noticed at once.
  const pasted = async (html: string) => (await paste([line('')], caretAt([0]), { text: 'x', html })).blocks;
  const html = content.html!;
  expect(await pasted(html)).toEqual([line('Trip on Monday'), line('Ada has failed')]);
  expect(await pasted(html.replace('<p>Ada has failed</p>', ''))).toEqual([line('Trip on Monday')]);
  // The `>` in the pattern ties the change to words right behind a tag, those a reader of the mail
  // sees. The changed line has to come back with its new words and the other one as it was.
  expect(await pasted(html.replace('>Trip on Monday', '>Trip on Friday'))).toEqual([
    line('Trip on Friday'),
    line('Ada has failed'),
  ]);
  // Words before the first element aren't dropped, nor do they join the line behind them.
  expect(await pasted(`Hi Anna,${html}`)).toEqual([
    line('Hi Anna,'),
    line('Trip on Monday'),
    line('Ada has failed'),
  ]);
});

test('what was cut out and corrected elsewhere comes back corrected', async () => {
  const state = editorWith([line('Trip on Monday'), line('b')], over([[0], 0], [[0], 14]));
  const cut = copiedContent(state)!;
  cutOut(state, cut);
  // The lookahead finds the last 'Monday' of a line, as the dot doesn't go past a line break. If
  // the word also stood further to the front, that one would stay, so the old wording and the
  // correction would both be there to choose from.
  const [html, text] = [cut.html!, cut.text].map((form) => form.replace(/Monday(?!.*Monday)/, 'Friday'));
  await pasteContent(state, { html, text: text! });
  // The paste goes into the very editor that the line was cut from, and the corrected word must
  // win over the one that was cut.
  expect(blocksIn(state)).toEqual([line('Trip on Friday'), line('b')]);
});

test('another program gets the same from the HTML', async () => {
  const { text, html } = copy([list, divider, rich], over([[0], 0], [[2], 12]));
  // Without this attribute only the elements themselves can tell what the blocks were. The pattern
  // ends at the next double quote, so it counts on those within the JSON being escaped.
  const fromPage = html!.replace(/data-in-app-json="[^"]*"/, '');
  const { blocks } = await paste([line('')], caretAt([0]), { text, html: fromPage });
  expect(blocks).toEqual([list, divider, rich]);
});

// A case has the source blocks, the selection in them and the blocks that a paste into an empty
// line leaves. With three rows, cell 1 is 'a2' and cell 3 is 'b1', so a selection between them
// begins in the upper row with 'b1', although its index is higher: 'b1' gives '1', 'a2' gives 'a',
// and the other two cells of these rows come whole. The empty line behind a table is where one
// writes on.
test.each<[string, NodeJson[], Selection, NodeJson[]]>([
  [
    'the first and the last are cut',
    [line('one'), line('two')],
    over([[0], 1], [[1], 2]),
    [line('ne'), line('tw')],
  ],
  [
    'what isn’t selected beneath the last one stays',
    [bullet('a', bullet('b'), bullet('c'))],
    over([[0], 0], [[0, 0], 1]),
    [bullet('a', bullet('b'))],
  ],
  [
    'backwards, from an inner item to an outer one',
    [bullet('a', bullet('b')), bullet('c')],
    over([[1], 1], [[0, 0], 0]),
    [bullet('b'), bullet('c')],
  ],
  [
    'a block from tomorrow is whole',
    [line('a'), { type: 'new', data: { x: 1 }, children: [line('b')] }],
    over([[0], 0], [[1], 1]),
    [line('a'), { type: 'new', data: { x: 1 }, children: [line('b')] }],
  ],
  [
    'cells as a table of their own, from the upper one on to the lower one',
    [table(['a1', 'a2', 'a3'], ['b1', 'b2', 'b3'])],
    over([[0, 1, 0], 1], [[0, 3, 0], 1]),
    [table(['a1', 'a'], ['1', 'b2']), line('')],
  ],
  [
    'a line and the rows of a table up to a cell',
    [line('one'), table(['a1', 'a2', 'a3'], ['b1', 'b2', 'b3'])],
    over([[0], 1], [[1, 1, 0], 2]),
    [line('ne'), table(['a1', 'a2'], ['b1', '']), line('')],
  ],
  ['words in a cell alone', [table(['a1', 'a2'])], over([[0, 1, 0], 0], [[0, 1, 0], 1]), [line('a')]],
])('copies exactly what is selected: %s', async (_, from, selection, blocks) => {
  expect((await paste([line('')], caretAt([0]), copy(from, selection))).blocks).toEqual(blocks);
});

/**
 * An item with a `number` starts counting there, and one without it goes on from the item before.
 * In `trip` below, 'a' has 3, so 'b' is 4, and the item within 'b' starts anew as 'a.'.
 */
const numbered = (text: string, data = {}, ...children: NodeJson[]) =>
  blockWith('numbered_list', text, data, ...children);
/**
 * The test with the mail draft further up uses this, too. It may, as its callback runs after the
 * whole module has been read. The tables of `test.each` are made while it is being read, so
 * whatever they call has to stand above them.
 */
const todo = (text: string, checked: boolean, ...children: NodeJson[]) =>
  blockWith('todo_list', text, { checked }, ...children);
const trip = [
  todo('Keys', true, line('both')),
  todo('Map of town', false, bullet('new')),
  numbered('a', { number: 3 }),
  numbered('b', {}, numbered('inner')),
];

// Signs depend on how much is selected. Several items have theirs, except one that is selected
// from its middle on: 'ys' has no box. A single item mostly gives its words alone, such as 'Map of
// town' or 'December', but the whole of 'May we meet' keeps its '2.'. In a table, tabs part the
// cells, and the lines in a cell are joined by a space.
test.each<[string, NodeJson[], Selection, string]>([
  [
    'lists with their signs and levels',
    trip,
    over([[0], 0], [[3, 0], 5]),
    '☑ Keys\n    both\n☐ Map of town\n    • new\n3. a\n4. b\n    a. inner',
  ],
  ['items with the numbers that they have', trip, over([[3], 0], [[3, 0], 5]), '4. b\n    a. inner'],
  ['half an item without a sign', trip, over([[0], 2], [[1], 3]), 'ys\n    both\n☐ Map'],
  ['a line with its break', trip, over([[2], 0], [[3], 0]), '3. a\n'],
  ['a word', [numbered('December', { number: 24 })], over([[0], 0], [[0], 8]), 'December'],
  ['a part of a line', [numbered('May we meet', { number: 2 })], over([[0], 0], [[0], 6]), 'May we'],
  ['a whole line', [numbered('May we meet', { number: 2 })], over([[0], 0], [[0], 11]), '2. May we meet'],
  ['a line alone is no list', trip, over([[1], 0], [[1], 11]), 'Map of town'],
  [
    'cells with the signs of lists, also without a word',
    [table([numbered('Ann', { number: 3 }), 'Jon'], [line('a', bullet('b')), todo('', true)])],
    over([[0, 0, 0], 0], [[0, 3, 0], 0]),
    '3. Ann\ta • b\nJon\t☑',
  ],
])('plain text has %s', (_, blocks, selection, text) => {
  expect(copy(blocks, selection).text).toBe(text);
});

test('a list that comes back as plain text into a list is the same', async () => {
  const { text } = copy(trip, over([[0], 0], [[3, 0], 5]));
  const [first, ...others] = trip;
  // The child 'both' is a paragraph and has no sign, so its line is taken out here and its block
  // below. `toEqual` treats `children: undefined` like a missing key.
  const lines = text.replace('    both\n', '');
  const { blocks } = await paste([bullet('')], caretAt([0]), { text: lines });
  // The caret was in an empty bullet, yet tasks and numbers come back: the signs in the text
  // decide, not the list that it is pasted into.
  expect(blocks).toEqual([{ ...first, children: undefined }, ...others]);
});

const items = (...texts: string[]) => texts.map((text) => bullet(text));
// A case has the block with the caret, the pasted text and the blocks afterwards. What looks like
// a sign isn't always taken off: '- milk' becomes 'milk' in an empty item, but stays as it is
// behind the word 'a', and '- 5 °C' keeps its dash. Lines with different signs, as in '+ cheap'
// and '- far', keep them, and so do dates and initials. Roman and Latin letters become numbered
// items.
test.each<[string, NodeJson, string, NodeJson[]]>([
  ['dashes', bullet(''), '- milk\n- eggs\n', items('milk', 'eggs')],
  ['stars, in parts', bullet(''), '* milk\n\n* eggs', items('milk', 'eggs')],
  ['dashes further in', bullet(''), '– milk\n  – oat', [bullet('milk', bullet('oat'))]],
  ['boxes of Markdown', todo('', false), '- [x] milk\n- [ ] eggs', [todo('milk', true), todo('eggs', false)]],
  ['bare boxes', todo('', false), '[X] milk\n[] eggs', [todo('milk', true), todo('eggs', false)]],
  ['brackets behind numbers', numbered(''), '1) milk\n2) eggs', [numbered('milk'), numbered('eggs')]],
  ['signs before a tab', bullet(''), '·\tmilk\n·\teggs\n', items('milk', 'eggs')],
  [
    'numbers before a tab',
    bullet(''),
    '3.\tmilk\n4.\teggs',
    [numbered('milk', { number: 3 }), numbered('eggs')],
  ],
  ['days', bullet(''), '24. December\n31. December', items('24. December', '31. December')],
  ['letters', bullet(''), 'a. milk\nb. eggs', [numbered('milk'), numbered('eggs')]],
  ['Roman numbers', bullet(''), 'i. a\nii. b\niii. c\niv. d', ['a', 'b', 'c', 'd'].map((a) => numbered(a))],
  ['initials', bullet(''), 'M. Dupont\nM. Martin', items('M. Dupont', 'M. Martin')],
  ['shortened words', bullet(''), 'ca. 200 g\nca. 3 eggs', items('ca. 200 g', 'ca. 3 eggs')],
  ['one item', bullet(''), '- milk', items('milk')],
  ['one item behind words', bullet('a'), '- milk', items('a- milk')],
  ['a number below zero', bullet(''), '- 5 °C', items('- 5 °C')],
  ['for and against', bullet(''), '+ cheap\n- far', items('+ cheap', '- far')],
])('a list takes the signs of another one off: %s', async (_, before, text, after) => {
  // The caret goes to the end of what the block holds: 1 for 'a', and 0 where there is no insert
  // to measure.
  const caret = caretAt([0], (before.data!.delta as TextInsert[])[0]?.insert.length ?? 0);
  expect((await paste([before], caret, { text })).blocks).toEqual(after);
  // A mail has them as lines, too.
  const fromMail = `<div>${text.replace(/\n$/, '').replace(/^ +/gm, '&nbsp; ').replaceAll('\n', '<br>')}</div>`;
  // The result has to be the same as from the text alone. Leading spaces were turned into `&nbsp;
  // ` because HTML collapses plain ones, which would cost '  – oat' its level. The last line break
  // was dropped, so that no `<br>` stands at the end.
  expect((await paste([before], caret, { text, html: fromMail })).blocks).toEqual(after);
});

test.each<[string, NodeJson, Selection, NodeJson]>([
  [
    'a whole item brings its tick into an empty one',
    todo('', false),
    over([[0], 0], [[0], 7]),
    todo('The key', true),
  ],
  ['words of it bring none', todo('', false), over([[0], 4], [[0], 7]), todo('key', false)],
  ['nor does it tick other words', todo('a', false), over([[0], 0], [[0], 7]), todo('aThe key', false)],
])('%s', async (_, before, selection, after) => {
  // The source is ticked in each case. Offsets 0 to 7 take in the whole item, 4 to 7 only 'key',
  // and the tick comes along with the whole item into an empty task, not with a part of it or into
  // a task with words.
  const content = copy([todo('The key', true)], selection);
  const end = before.data!.delta as TextInsert[];
  // `end` is the list of inserts, so its length is a count of runs and not of letters. For the
  // task 'a' both are 1, but a longer word here would put the caret in the wrong place.
  expect((await paste([before], caretAt([0], end.length), content)).blocks).toEqual([after]);
});

const bullets = [bullet('milk', bullet('oat')), bullet('eggs')];
/**
 * The same tree as `bullets`, with only the kind of item changed, so that the levels are checked
 * along with the conversion.
 */
const tasks = [todo('milk', false, todo('oat', false)), todo('eggs', false)];
// The selection that starts at 1 in the inner item takes 'at' from 'oat' and leaves 'milk' out, so
// 'at' moves up to the outer level. A line break selected behind the list changes nothing, but a
// divider among the blocks keeps the bullets from becoming tasks.
test.each<[string, NodeJson[], Selection, NodeJson[]]>([
  ['bullets are tasks', bullets, over([[0], 0], [[1], 4]), tasks],
  ['so they are with the line break behind them', [...bullets, line('')], over([[0], 0], [[2], 0]), tasks],
  ['so is the half of one', bullets, over([[0, 0], 1], [[1], 4]), [todo('at', false), tasks[1]!]],
  [
    'they stay bullets with anything else',
    [...bullets, divider],
    over([[0], 0], [[2], 1]),
    [...bullets, divider],
  ],
])('in an empty task %s', async (_, list, selection, after) => {
  expect((await paste([todo('', false)], caretAt([0]), copy(list, selection))).blocks).toEqual(after);
});

/** As it is made of what comes from elsewhere. */
const newTable = (...columns: string[][]): NodeJson => {
  // A table that a paste creates is expected to have these sizes in its data. Cases that fill a
  // table already in the document compare with the plain one.
  const plain = table(...columns);
  const sizes = { colDefaultWidth: 80, rowDefaultHeight: 40, colMinimumWidth: 40 };
  return { ...plain, data: { ...plain.data, ...sizes } };
};

/**
 * Puts one paragraph with the given runs into a cell, which a plain string can't express. The
 * index counts down the columns: with three rows, 6 is the top cell of the third column. `with`
 * makes a copy, so the table passed in stays as it was.
 */
const withCell = (plain: NodeJson, index: number, delta: readonly TextInsert[]): NodeJson => {
  const cell = { ...plain.children![index]!, children: [{ type: 'paragraph', data: { delta } }] };
  return { ...plain, children: plain.children!.with(index, cell) };
};

/**
 * The text differs from any HTML used with it, so 'plain' in a result means that the HTML was
 * given up for the text.
 */
const html = (content: string): ClipboardContent => ({ text: 'plain', html: content });

test.each<[string, NodeJson[], Selection, ClipboardContent, NodeJson[], Selection]>([
  [
    'words alone join the sentence',
    [heading('ac')],
    caretAt([0], 1),
    html('<h2>b</h2>'),
    [heading('abc')],
    caretAt([0], 2),
  ],
  [
    'a picture belongs to its step, and the next one counts on',
    [numbered('a'), numbered('b')],
    caretAt([0], 1),
    html('<img src="https://x.de/a.png">'),
    [
      numbered('a', {}, { type: 'image', data: { align: 'center', url: 'https://x.de/a.png' } }),
      numbered('b'),
    ],
    caretAt([0, 0]),
  ],
  [
    'also behind the last step, where the next one is yet to be written',
    [numbered('a'), line('b')],
    caretAt([0], 1),
    html('<img src="https://x.de/a.png">'),
    [numbered('a', {}, { type: 'image', data: { align: 'center', url: 'https://x.de/a.png' } }), line('b')],
    caretAt([0, 0]),
  ],
  [
    'one block with others beneath it follows the sentence',
    [line('ac', line('d'))],
    caretAt([0], 1),
    html('<ul><li>x<ul><li>y'),
    [line('ac', line('d')), bullet('x', bullet('y'))],
    caretAt([1, 0], 1),
  ],
  [
    'lines part it',
    [line('ac')],
    caretAt([0], 1),
    html('<p>x</p><p>y</p>'),
    [line('ax'), line('yc')],
    caretAt([1], 1),
  ],
  [
    'each line of a message becomes an item of the list',
    [bullet('ac')],
    caretAt([0], 1),
    html('<p>x<br>y</p>'),
    [bullet('ax'), bullet('yc')],
    caretAt([1], 1),
  ],
  [
    'at its start it stays what it is',
    [heading('c')],
    caretAt([0], 0),
    html('<p>x</p><p>y</p>'),
    [line('x'), heading('yc')],
    caretAt([1], 1),
  ],
  [
    'a list at its end leaves the rest a line of its own',
    [line('ac')],
    caretAt([0], 1),
    html('<ul><li>x<li>y'),
    [line('a'), bullet('x'), bullet('y'), line('c')],
    caretAt([2], 1),
  ],
  [
    'an empty line makes room',
    [line('', line('d'))],
    caretAt([0]),
    html('<h1>x</h1><hr>'),
    [heading('x'), divider, line('d')],
    caretAt([1]),
  ],
  [
    'what is folded away stays so',
    [blockWith('toggle_list', 'ac', { collapsed: true }, line('hidden'))],
    caretAt([0], 1),
    html('<p>x</p><p>y</p>'),
    [blockWith('toggle_list', 'ax', { collapsed: true }, line('hidden')), line('yc')],
    caretAt([1], 1),
  ],
  [
    'an empty heading takes the first line',
    [heading('')],
    caretAt([0]),
    html('<p>x</p><p>y</p>'),
    [heading('x'), line('y')],
    caretAt([1], 1),
  ],
  [
    'behind a divider',
    [divider, line('a')],
    caretAt([0]),
    html('<p>x</p>'),
    [divider, line('x'), line('a')],
    caretAt([1], 1),
  ],
  [
    'in the place of several blocks',
    [line('ab'), divider, line('cd')],
    over([[0], 1], [[2], 1]),
    html('<hr><p>x'),
    [line('a'), divider, line('xd')],
    caretAt([2], 1),
  ],
  [
    'empty lines around it stay away',
    [line('')],
    caretAt([0]),
    html('<br><p>x</p><p><br></p>'),
    [line('x')],
    caretAt([0], 1),
  ],
  [
    'HTML that says nothing leaves it to the text',
    [line('a')],
    caretAt([0], 1),
    html('<style>p{}</style>'),
    [line('aplain')],
    caretAt([0], 6),
  ],
  [
    'a page too large to be read leaves it to the text',
    [line('a')],
    caretAt([0], 1),
    html('<i></i>'.repeat(100_000)),
    [line('aplain')],
    caretAt([0], 6),
  ],
  [
    'broken blocks of the app leave it to the HTML',
    [line('')],
    caretAt([0]),
    html('<div data-in-app-json=\'[{"type":"page"}]\'><p>x</p></div>'),
    [line('x')],
    caretAt([0], 1),
  ],
  [
    'code is a block, and so is a table, whose cells hold one block each',
    [line('')],
    caretAt([0]),
    html('<pre>a\nb</pre><table><tr><td>c<td><p>d<p>e'),
    [blockWith('code', 'a\nb', {}), newTable(['c'], ['d\ne']), line('')],
    caretAt([2]),
  ],
  [
    'rows of a spreadsheet come as a table, and one writes on below it',
    [line('a')],
    caretAt([0], 1),
    { text: 'b\tc\n\td\n' },
    [line('a'), newTable(['b', ''], ['c', 'd']), line('')],
    caretAt([2]),
  ],
  [
    'so do numbered ones',
    [line('')],
    caretAt([0]),
    { text: '1.\tb\tc\n2.\td\te' },
    [newTable(['1.', '2.'], ['b', 'd'], ['c', 'e']), line('')],
    caretAt([1]),
  ],
  [
    'a list with tabs doesn’t',
    [line('')],
    caretAt([0]),
    { text: '•\ta\no\tb' },
    [line('•\ta'), line('o\tb')],
    caretAt([1], 3),
  ],
  [
    'indented lines don’t',
    [line('')],
    caretAt([0]),
    { text: '\ta\n\tb' },
    [line('\ta'), line('\tb')],
    caretAt([1], 2),
  ],
  [
    'words keep their looks in a cell, and stay one block',
    [table(['ac'])],
    caretAt([0, 0, 0], 1),
    html('<p><b>x</b></p><ul><li>y</li></ul>'),
    [
      withCell(table(['']), 0, [
        { insert: 'a' },
        { insert: 'x', attributes: { bold: true } },
        { insert: '\nyc' },
      ]),
    ],
    caretAt([0, 0, 0], 4),
  ],
  [
    'cells go into cells, from the caret’s one on',
    [table(['a', 'b', 'c'], ['', '', ''], ['d', 'e', 'f'])],
    caretAt([0, 3, 0]),
    html('<table><tr><td>1<td><b>2</b><tr><td>3<td>'),
    [
      withCell(table(['a', 'b', 'c'], ['1', '3', ''], ['2', '', 'f']), 6, [
        { insert: '2', attributes: { bold: true } },
      ]),
    ],
    caretAt([0, 7, 0]),
  ],
  [
    'and into a table that is too small: it grows with them',
    [table(['a'])],
    caretAt([0, 0, 0], 1),
    { text: 'b\tc\nd\te' },
    [table(['b', 'd'], ['c', 'e'])],
    caretAt([0, 3, 0], 1),
  ],
  [
    'and what was copied below them comes below the table, such as their footnotes',
    [table(['a', 'b'])],
    caretAt([0, 0, 0], 1),
    html('<table><tr><td>c[1]<tr><td>d</table><p>[1] e</p>'),
    [table(['c[1]', 'd']), line('[1] e')],
    caretAt([0, 1, 0], 1),
  ],
  [
    'and into those that are selected, from their corner on',
    [table(['a', 'b'], ['c', 'd'])],
    over([[0, 2, 0], 0], [[0, 1, 0], 1]),
    html('<table><tr><td>1<td>2</table>'),
    [table(['1', 'b'], ['2', 'd'])],
    caretAt([0, 2, 0], 1),
  ],
  [
    'a single one as its words',
    [table(['ac', 'd'])],
    caretAt([0, 0, 0], 1),
    html('<table><tr><td>b</table>'),
    [table(['abc', 'd'])],
    caretAt([0, 0, 0], 2),
  ],
  [
    'cells between words, too',
    [table(['a', ''])],
    caretAt([0, 0, 0], 1),
    html('<p>x</p><table><tr><td>b<td>c<tr><td>d<td>e'),
    [table(['ax\nb\tc\nd\te', ''])],
    caretAt([0, 0, 0], 10),
  ],
  [
    'accents without end don’t all join one letter',
    [line('')],
    caretAt([0]),
    html(`<p>a${'\u0301'.repeat(60)}<span style="color: #ff0000">${'\u0301'.repeat(60)}`),
    [
      blockWith('paragraph', '', {
        delta: [
          { insert: `a${'\u0301'.repeat(60)}` },
          {
            insert: `${'\u0301'.repeat(40)}\u200c${'\u0301'.repeat(20)}`,
            attributes: { font_color: '0xffff0000' },
          },
        ],
      }),
    ],
    caretAt([0], 122),
  ],
  [
    'signs in a text mean nothing',
    [line('')],
    caretAt([0]),
    { text: '# a\r\n- b' },
    [line('# a'), line('- b')],
    caretAt([1], 3),
  ],
  [
    'a text over several blocks',
    [line('ab'), line('cd')],
    over([[0], 1], [[1], 1]),
    { text: 'x' },
    [line('axd')],
    caretAt([0], 2),
  ],
  [
    'an address in a text is a link, and nothing else',
    [line('')],
    caretAt([0]),
    { text: 'see https://x.de/a.' },
    [
      blockWith('paragraph', '', {
        delta: [
          { insert: 'see ' },
          { insert: 'https://x.de/a', attributes: { href: 'https://x.de/a' } },
          { insert: '.' },
        ],
      }),
    ],
    caretAt([0], 19),
  ],
  [
    'an address alone on an empty line is a card',
    [line('')],
    caretAt([0]),
    { text: 'https://x.de/a\n', html: '<a href="https://x.de/a">https://x.de/a</a>' },
    [{ type: 'link_preview', data: { url: 'https://x.de/a' } }, line('')],
    caretAt([1]),
  ],
  [
    'a mere name is none',
    [line('')],
    caretAt([0]),
    { text: 'notes.md' },
    [line('notes.md')],
    caretAt([0], 8),
  ],
  [
    'an address makes a link of selected words',
    [line('ab')],
    selectionIn([0], 0, 1),
    { text: 'https://x.de ' },
    [
      blockWith('paragraph', '', {
        delta: [{ insert: 'a', attributes: { href: 'https://x.de' } }, { insert: 'b' }],
      }),
    ],
    selectionIn([0], 0, 1),
  ],
  [
    'in code it takes their place',
    [block('code', 'ab')],
    selectionIn([0], 0, 1),
    { text: 'https://x.de' },
    [block('code', 'https://x.deb')],
    caretAt([0], 12),
  ],
  [
    'in a cell it is a link, too',
    [table([''])],
    caretAt([0, 0, 0]),
    { text: 'see\nhttps://x.de' },
    [
      withCell(table(['']), 0, [
        { insert: 'see\n' },
        { insert: 'https://x.de', attributes: { href: 'https://x.de' } },
      ]),
    ],
    caretAt([0, 0, 0], 16),
  ],
])('pastes in one step: %s', async (_, before, selection, content, blocks, caret) => {
  // Both are compared at once, so a case fails as well when the blocks are right but the caret
  // stands elsewhere.
  expect(await paste(before, selection, content)).toEqual({ blocks, caret });
});

test('whatever is copied wherever, all words are there afterwards, in their order', async () => {
  const kind = fc.constantFrom('paragraph', 'bulleted_list', 'heading', 'quote', 'divider', 'new');
  // A block and an offset as raw numbers, since the page isn't known yet; `at` below brings them
  // into range.
  const place = fc.tuple(fc.nat(30), fc.nat(4));
  const page = fc.record({
    lines: fc.array(fc.tuple(kind, fc.nat(3), fc.nat(2)), { minLength: 1, maxLength: 8 }),
    from: place,
    to: place,
  });
  // The counter runs on through both pages of a run, which take at most 2 × 8 × 3 = 48 letters. As
  // it starts over only after 20,000, no letter occurs twice within a run, and a stretch of words
  // can be found in one place only.
  let letters = 0;
  const newText = (length: number) =>
    Array.from({ length }, () => String.fromCharCode(0x4e00 + (letters++ % 20_000))).join('');

  /** Each line stands as far in as the one above allows. */
  function open({ lines, from, to }: { lines: [string, number, number][]; from: number[]; to: number[] }) {
    const root = new Node({ type: 'page' });
    for (const [type, length, depth] of lines) {
      let parent = root;
      for (let level = 0; level < depth; level++) {
        const last = parent.children.at(-1);
        // Goes down only into a paragraph or a list item, so a line with depth 2 below a heading
        // stays beside it. The check on children further down counts on the pages being made like
        // this.
        if (last && /paragraph|list/.test(last.type)) parent = last;
      }
      const text = { delta: new Delta().insert(newText(length)).toJson() };
      // A divider has no text at all, and a heading needs its level besides the text.
      const attributes = type === 'divider' ? {} : type === 'heading' ? { ...text, level: 1 } : text;
      parent.insert(new Node({ type, attributes }));
    }
    // The first node is the page itself, where no selection should stand.
    const nodes = [...nodesBetween(root)].slice(1);
    const at = ([block, offset]: number[]) => {
      const node = nodes[block! % nodes.length]!;
      // A text of length 3 has the four offsets 0 to 3, and a block without text has 0 and 1. The
      // two ends are drawn independently, so backward selections and mere carets come up as well.
      return position(node.path, offset! % ((node.delta?.length ?? 1) + 1));
    };
    return editorWith(root.toJson().children!, { start: at(from), end: at(to) });
  }
  // Joins the texts in document order with nothing between them, so words that a paste has spread
  // over several blocks still read as one stretch.
  const wordsOf = (state: EditorState) =>
    [...nodesBetween(state.document.root)].map(({ delta }) => delta?.toPlainText() ?? '').join('');

  await fc.assert(
    fc.asyncProperty(page, page, async (source, target) => {
      const content = copiedContent(open(source));
      // Some random selections hold nothing to copy; such a run says nothing and passes.
      if (!content) return;
      const state = open(target);
      // A second editor with the same blocks and selection, where the selection is only deleted.
      // It shows which words of the target should be left around the pasted ones.
      const left = editorWith(blocksIn(state)!, state.selection);
      deleteSelection(left);
      await pasteContent(state, content);
      // Line breaks go, because `wordsOf` puts none between blocks either.
      const words = plainTextOf(content.copied.blocks, state.blockTypes).replaceAll('\n', '');
      expect(wordsOf(state)).toContain(words);
      // Once the pasted stretch is taken out, exactly the words that a deletion leaves must
      // remain. Together with the line above, this rules out words that are lost, doubled or out
      // of order.
      expect(wordsOf(state).replace(words, '')).toBe(wordsOf(left));
      for (const node of nodesBetween(state.document.root)) {
        // Neither page had children under a heading, a quote, a divider or a 'new' block, so a
        // paste mustn't hang any there.
        if (node.childAt(0)) expect(node.type).toMatch(/page|paragraph|list/);
      }
      const caret = state.selection!.end;
      // The caret has to lie within its text. On a block without one, or at a path where there is
      // none, only offset 0 passes.
      expect(state.getNodeAtPath(caret.path)?.delta?.length ?? 0).toBeGreaterThanOrEqual(caret.offset);
    }),
    { numRuns: 1000 },
  );
});

test('an undo leaves what was typed right before a paste, and the paste when somebody has written on', async () => {
  const state = editorWith([line('a')], caretAt([0], 1));
  // The selection is read from the state at each call, so the text goes to where the caret is by
  // then, also after a paste has moved it.
  const type = (text: string) =>
    applyTyping(state, standardDispatcher(state), { ...selectionOf(fieldValueOf(state)), text });
  type('b');
  await pasteContent(state, { text: 'c' });
  type('d');
  // The strings only set the number of rounds. 'abcd' loses 'd' in the first and the pasted 'c' in
  // the second, while the 'b' typed right before the paste stays: typing doesn't merge with a
  // paste on either side.
  const undone = ['abc', 'ab'].map(() => {
    undoCommand.handler(state);
    return blocksIn(state);
  });
  expect(undone).toEqual([[line('abc')], [line('ab')]]);
});

test('an undo calls off a paste that is still being read, unless somebody has written on', async () => {
  const state = editorWith([line('a')], caretAt([0], 1));
  const type = (text: string) =>
    applyTyping(state, standardDispatcher(state), { ...selectionOf(fieldValueOf(state)), text });
  const texts: (string | undefined)[] = [];
  // Both rounds use the same editor. In the first the undo calls off the paste and leaves 'ab'.
  // The second types 'b' and, during the paste, 'd'; the undo takes back only the 'd' of 'abbd',
  // and the paste still arrives, which makes 'abbc'.
  for (const written of ['', 'd']) {
    type('b');
    // Not awaited here: the typing and the undo below have to happen while the paste is pending.
    const pasting = pasteContent(state, { text: 'c', html: '<b>c</b>' });
    if (written) type(written);
    undoCommand.handler(state);
    await pasting;
    texts.push(state.document.root.childAt(0)!.delta?.toPlainText());
  }
  expect(texts).toEqual(['ab', 'abbc']);
});

describe('whoever writes on while a paste is being read', () => {
  type Edit = (state: EditorState) => void;
  const type =
    (text: string): Edit =>
    (state) => {
      // Looked up when the edit runs, not when the table is made, so each edit goes on from where
      // the one before it left the caret.
      applyTyping(state, standardDispatcher(state), { ...selectionOf(fieldValueOf(state)), text });
    };
  const goTo =
    (selection: Selection): Edit =>
    (state) => {
      state.selection = selection;
    };
  const word = html('<p>x</p>');
  const twoLines = html('<p>x</p><p>y</p>');

  // A case has the blocks and selection at the start of the paste, the edits made meanwhile, and
  // what is there at the end. The pasted words go where the paste began, before what was typed
  // since: 'ac' with '12' typed at 1 becomes 'ax12c', with the caret at 4. A caret that has moved
  // to another line stays with its words, even when new lines push that one down from [1] to [2].
  test.each<[string, NodeJson[], Selection, ClipboardContent, Edit[], NodeJson[], Selection]>([
    [
      'writes behind it',
      [line('ac')],
      caretAt([0], 1),
      word,
      ['1', '2'].map(type),
      [line('ax12c')],
      caretAt([0], 4),
    ],
    [
      'also behind several lines',
      [line('ac')],
      caretAt([0], 1),
      twoLines,
      [type('1')],
      [line('ax'), line('y1c')],
      caretAt([1], 2),
    ],
    [
      'also on the next line',
      [bullet('ac')],
      caretAt([0], 1),
      word,
      ['\n', '1'].map(type),
      [bullet('ax'), bullet('1c')],
      caretAt([1], 1),
    ],
    [
      'finishes the sentence before a picture',
      [line('a')],
      caretAt([0], 1),
      html('<img src="https://x.de/a.png">'),
      ['1', '2'].map(type),
      [line('a12'), expect.objectContaining({ type: 'image' })],
      caretAt([0], 3),
    ],
    [
      'loses nothing in the place of what was selected',
      [line('abc')],
      selectionIn([0], 1, 2),
      twoLines,
      [type('1')],
      [line('ax'), line('y1c')],
      caretAt([1], 2),
    ],
    [
      'stays where that is',
      [line('abc'), line('d')],
      selectionIn([0], 1, 2),
      twoLines,
      [goTo(caretAt([1], 1)), type('1')],
      [line('ax'), line('yc'), line('d1')],
      caretAt([2], 2),
    ],
    [
      'finds it there when its own line is gone',
      [line('a'), line('b')],
      caretAt([1], 0),
      word,
      [press('Backspace')],
      [line('axb')],
      caretAt([0], 2),
    ],
  ])('%s', async (_, before, selection, content, edits, blocks, caret) => {
    const state = editorWith(before, selection);
    const pasted = pasteContent(state, content);
    // Nothing is awaited between the start of the paste and these edits, so they all come before
    // its end. An `await` in this loop could let the paste finish first, and the case would no
    // longer show what its name says.
    for (const edit of edits) edit(state);
    await pasted;
    expect({ blocks: blocksIn(state), caret: state.selection }).toEqual({ blocks, caret });
  });
});
