/*
 * Makes up pages whose blocks range from usual to unreadable, to try out code that has to cope
 * with whatever is stored. The lists at the top hold the values, and `randomPage` draws from them
 * with a generator seeded by the page's number, so the same number and view ids give the same
 * page. Each block is written as a flat record that names its parent by id, with its attributes as
 * JSON text.
 */
import { seeded } from '~/base/testing/chance.ts';
import { blockTypes } from '../../blocks/block_types.ts';
import { unreadable } from '../unreadable_block.ts';

/** A block as a core can have it. */
export interface StrangeBlock {
  readonly id: string;
  readonly parentId: string;
  readonly ty: string;
  /**
   * Usually the JSON of an object, but sometimes text that can't be parsed or that holds something
   * else.
   */
  readonly data: string;
}

/** What runs where a page takes words for code. */
const script = 'globalThis.hasRunScript = true';

/** Words that mean something elsewhere, and those that are hard to read, to measure or to store. */
export const strangeTexts = [
  '',
  ' ',
  '\n\n',
  '\t\u0000\u001b',
  `javascript:${script}`,
  `"><img src=x onerror="${script}"><script>${script}</script>`,
  `data:text/html,<script>${script}</script>`,
  `\\href{javascript:${script}}{x}\\def\\a{\\a\\a}\\a`,
  `url("javascript:${script}")`,
  'red;} * { display: none } a{',
  '0x00000000',
  '0xffzz',
  '../../../..',
  '//example.invalid/a?b#c',
  'http://[',
  'constructor',
  '__proto__',
  "'; DROP TABLE blocks; --",
  '\ud800',
  '\u202e\u2066',
  'e\u0301\u0302'.repeat(300),
  '👩‍👩‍👧‍👦 שלום مرحبا 語',
  'x'.repeat(3000),
  'NaN',
  '-1',
  '2027-13-45T99:99',
];

/**
 * The last entry goes through `JSON.parse` because `__proto__` in an object literal would set the
 * prototype, while parsing makes it a property like any other.
 */
const strangeValues: readonly unknown[] = [
  null,
  true,
  false,
  0,
  -1,
  0.5,
  1e9,
  1e308,
  Number.MAX_SAFE_INTEGER + 2,
  [],
  {},
  [[[null]]],
  { toString: 1, valueOf: null, length: -1 },
  JSON.parse('{"__proto__":{"type":"page"},"constructor":null}'),
];

/** What the kinds of block, of cell and of mention read, each with what they hope for. */
const usualValues: Readonly<Record<string, readonly unknown[]>> = {
  align: ['left', 'center', 'right'],
  bgColor: ['tint3', '0xff00ff00'],
  checked: [true, false],
  collapsed: [true, false],
  colBackgroundColor: ['tint1', '#ff0000'],
  colDefaultWidth: [80, 200],
  borderWidth: [2],
  colMinimumWidth: [40],
  colPosition: [0, 1, 2],
  colsLen: [1, 2, 3],
  cover_selection: ['tint2', 'images/a.png'],
  cover_selection_type: ['CoverType.color', 'CoverType.file', 'CoverType.asset'],
  formula: ['a^2', '\\frac{1}{'],
  height: [40],
  icon: ['📌'],
  language: ['typescript', 'html'],
  level: [1, 2, 6],
  number: [1, 7],
  parent_id: [''],
  ratio: [1.5],
  rowBackgroundColor: ['tint4'],
  rowPosition: [0, 1, 2],
  rowsLen: [1, 2, 3],
  selected_icon: ['🏡'],
  textDirection: ['ltr', 'rtl', 'auto'],
  url: ['images/a.png', 'https://example.invalid/a.png'],
  view_id: ['nobody'],
  width: [100],
};

/**
 * The same for a run of text within a block; `attributesFrom` takes either list.
 */
const usualLooks: Readonly<Record<string, readonly unknown[]>> = {
  bold: [true],
  italic: [true],
  underline: [true],
  strikethrough: [true],
  code: [true],
  href: ['https://example.invalid'],
  bg_color: ['0x66ff0000'],
  find_bg_color: ['0xff00ff00'],
  font_color: ['0xff0000ff'],
  font_family: ['Roboto Mono'],
  font_size: [12, 2000],
  formula: ['e=mc^2'],
  mention: [
    { type: 'page', page_id: 'nobody' },
    { type: 'date', date: '2027-05-04T10:30:00.000', include_time: true },
    { type: 'reminder', date: '2027-05-04', reminder_id: 'r', reminder_option: 'atTimeOfEvent' },
  ],
};

/** What no editor reads: the data of whole blocks. */
const brokenData = [
  '{"delta":[{"ins',
  'null',
  '[]',
  '"{}"',
  '{"delta":[{"insert":"a","attributes":[]}]}',
  '\u0000',
];

/**
 * The blocks of a page as another core, another version or somebody with bad intentions may have stored them: of
 * every kind that there is, and of some that there aren't. Each `nth` page has others.
 */
export function randomPage(nth: number, pageId: string, viewIds: readonly string[] = []): StrangeBlock[] {
  const random = seeded(nth);
  const upTo = (limit: number) => Math.floor(random() * limit);
  // Needs a list with something in it, so the calls with `viewIds` and `blocks` check the length
  // first.
  const oneOf = <Item>(items: readonly Item[]): Item => items[upTo(items.length)]!;
  const chance = (part: number) => random() < part;

  // Half the values are texts, and four fifths of the rest come from the list. Only one in ten is
  // an object with two more strange values inside, so the recursion soon ends.
  const strangeValue = (): unknown => {
    if (chance(0.5)) return oneOf(strangeTexts);
    return chance(0.8)
      ? oneOf(strangeValues)
      : { [oneOf(strangeTexts)]: strangeValue(), type: strangeValue() };
  };
  const attributesFrom = (usual: typeof usualValues, count: number) => {
    // Draws 0 to `count` - 1 names. A name may come twice, and then the later value stays.
    const names = Array.from({ length: upTo(count) }, () => oneOf(Object.keys(usual)));
    const entries = names.map((name) => [name, chance(0.6) ? oneOf(usual[name]!) : strangeValue()] as const);
    if (chance(0.1)) entries.push([oneOf(strangeTexts), strangeValue()]);
    // `Object.fromEntries` makes even `__proto__` a property of its own, so it gets into the JSON.
    return Object.fromEntries(entries);
  };
  const run = () => {
    const attributes = attributesFrom(usualLooks, 4);
    const insert = chance(0.7) ? oneOf(['word ', 'two words', '$', '$$']) : oneOf(strangeTexts);
    // Spreading `false` adds nothing, so some runs have no `attributes` at all, which differs from
    // an empty object.
    return { insert, ...(chance(0.7) && { attributes }) };
  };
  const delta = () => (chance(0.05) ? strangeValue() : Array.from({ length: upTo(4) }, run));

  // Beyond the known kinds come names that no block type may have, among them an empty one and one
  // that every plain object inherits.
  const types = [...blockTypes.map(({ type }) => type), 'page', 'hologram', unreadable, '', 'constructor'];
  const blocks: StrangeBlock[] = [];
  const add = (parentId: string, ty: string, more: object = {}): string => {
    // The number of blocks so far makes the id unique within the page: the third block of page 7
    // is '7-2'.
    const id = `${nth}-${blocks.length}`;
    const known = blockTypes.find(({ type }) => type === ty);
    // Later entries win, so the fixed `level` and `checked` replace drawn ones, and `more` comes
    // last to keep a table's measures and its cells' positions. A kind that isn't known gets a
    // text half the time.
    const data = {
      ...((known?.hasText ?? chance(0.5)) && { delta: delta() }),
      ...attributesFrom(usualValues, 6),
      ...(chance(0.7) && { level: 2, checked: true, ...(viewIds.length > 0 && { view_id: oneOf(viewIds) }) }),
      ...more,
    };
    blocks.push({ id, parentId, ty, data: chance(0.06) ? oneOf(brokenData) : JSON.stringify(data) });
    return id;
  };
  const addTable = (parentId: string) => {
    const [columns, rows] = [1 + upTo(3), 1 + upTo(3)];
    const table = add(parentId, 'table', { colsLen: columns, rowsLen: rows });
    for (let place = 0; place < columns * rows; place++) {
      // The table still counts the missing cell in its measures, so a reader meets a gap.
      if (chance(0.05)) continue;
      // Counts row by row: with 3 columns, place 4 is column 1 in row 1.
      const at = { colPosition: place % columns, rowPosition: Math.floor(place / columns) };
      const cell = add(table, 'table/cell', chance(0.95) ? at : {});
      // A few cells stay empty, and some hold a block of any kind, even another table without
      // cells.
      if (chance(0.95)) add(cell, chance(0.8) ? 'paragraph' : oneOf(types));
    }
  };
  for (let count = 4 + upTo(12); count > 0; count--) {
    // A parent is the page or a block made before, of whatever kind, so no block ends up beneath
    // itself.
    const parentId = chance(0.35) && blocks.length > 0 ? oneOf(blocks).id : pageId;
    if (chance(0.1)) addTable(parentId);
    else add(parentId, oneOf(types));
  }
  return blocks;
}
