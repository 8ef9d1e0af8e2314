/*
 * Builds a page's worth of sample blocks as plain data and answers the web addresses that they
 * name, so that nothing depends on the real web. blockOf makes a block, textOf makes one with text
 * in it, and everyBlock nests the two into a list in the given language. The blocks only carry
 * addresses; a page has to go through serveWeb before it shows them, or their pictures and
 * previews find nothing.
 */
import type { Page } from 'playwright-core';
import type { Block } from '../paste_blocks.ts';
import { samplesIn } from './samples.ts';

/**
 * A piece of text with one set of attributes. A bare string is short for a run without any.
 */
type Run = string | { readonly insert: string; readonly attributes: Readonly<Record<string, unknown>> };

/**
 * The type is any string, so a block of a kind that doesn't exist can be made as well.
 */
export const blockOf = (type: string, data = {}, children: readonly Block[] = []): Block => ({
  type,
  data,
  children,
});

/**
 * Puts the text into data as a delta, next to whatever else the block stores. Given 'quote' and
 * 'Hi', it returns type 'quote', data { delta: [{ insert: 'Hi' }] } and no children. As data is
 * spread last, a delta in it would replace the one made from the runs.
 */
export const textOf = (
  type: string,
  runs: Run | readonly Run[],
  data = {},
  children: readonly Block[] = [],
) => {
  // Wrapping and flattening lets a single run and a list of runs take the same path.
  const delta = [runs].flat().map((run) => (typeof run === 'string' ? { insert: run } : run));
  return blockOf(type, { delta, ...data }, children);
};

/** Pictures and pages of the web that the page names. `missing.example` has nothing. */
export async function serveWeb(page: Page): Promise<void> {
  // The app has another origin, and without this header the browser would keep it from reading the
  // answers. The 404 carries it too, so that it fails for being missing and not for its origin.
  const headers = { 'access-control-allow-origin': '*' };
  const hills = `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="450"><rect width="800" height="450" fill="#ffd0d8"/>
    <circle cx="90" cy="90" r="40" fill="#fff"/><path d="M0 300Q250 150 500 280T800 220V450H0z" fill="#c4687a"/></svg>`;
  // The route belongs to the context, so it also holds for other pages opened in it.
  await page.context().route('https://*.example/**', (route) => {
    const { hostname, pathname } = new URL(route.request().url());
    // This has to come before the check for pictures: missing.example/room.svg ends in .svg too
    // and would otherwise get the hills.
    if (hostname === 'missing.example') return route.fulfill({ status: 404, headers, body: '' });
    if (pathname.endsWith('.svg'))
      return route.fulfill({ contentType: 'image/svg+xml', headers, body: hills });
    // Title, description and picture are what a link preview can read from a page. The picture's
    // address ends in .svg, so this same route answers it.
    const body = `<title>North room, wall by wall</title><meta property="og:image" content="https://studio.example/room.svg">
      <meta name="description" content="Sizes, sockets and the light through the day, with all that a mover has to know.">`;
    return route.fulfill({ contentType: 'text/html', headers, body });
  });
}

/** One of every kind, in the forms that they have. A mention leads to the page with this id. */
export function everyBlock(language: string, pageId: string): readonly Block[] {
  const { headings, sentence, mixed, longWord, short } = samplesIn(language);
  // The single character only holds the place in the text; what is mentioned stands in the
  // attributes.
  const mention = (stored: object): Run => ({ insert: '$', attributes: { mention: stored } });
  // The outer list holds columns, not rows: cells[0][1] lands in column 0, row 1. Two columns of
  // three texts have to agree with colsLen 2 and rowsLen 3 in the table below.
  const cells = [
    [short[2], headings[2], longWord],
    [short[3], '12', mixed],
  ];
  // Besides the usual forms there are some that can't be shown as meant: a mention of the page
  // "nobody", a formula without its last brace, empty formulas and addresses, and the type
  // "hologram". Lists are nested three deep, and long words stand where they may not fit.
  return [
    textOf('heading', headings[0], { level: 1 }),
    textOf('paragraph', [
      `${sentence} `,
      { insert: short[0], attributes: { bold: true } },
      ', ',
      { insert: short[1], attributes: { italic: true, strikethrough: true } },
      ', ',
      { insert: short[2], attributes: { font_color: '0xffdb3636', underline: true } },
      ', ',
      { insert: short[3], attributes: { bg_color: '0xffffe088' } },
      ', ',
      { insert: 'npm start', attributes: { code: true } },
      ', ',
      { insert: headings[2], attributes: { href: 'https://studio.example/plan' } },
      ', ',
      mention({ type: 'page', page_id: pageId }),
      ', ',
      mention({ type: 'page', page_id: 'nobody' }),
      ', ',
      mention({ type: 'date', date: '2031-05-04T10:30:00.000', include_time: true }),
      ', ',
      mention({ type: 'date', date: '2031-05-04T10:30:00.000', reminder_option: 'atTimeOfEvent' }),
      ', ',
      { insert: '$', attributes: { formula: '\\sqrt{a^2+b^2}' } },
      '.',
    ]),
    blockOf('outline'),
    textOf('heading', headings[1], { level: 2 }),
    textOf('heading', headings[2], { level: 3 }),
    textOf('bulleted_list', sentence, {}, [
      textOf('bulleted_list', mixed, {}, [textOf('bulleted_list', longWord)]),
      textOf('numbered_list', short[0]),
    ]),
    textOf('numbered_list', mixed, {}, [textOf('numbered_list', longWord)]),
    textOf('numbered_list', short[1]),
    textOf('todo_list', sentence, { checked: true }),
    textOf('todo_list', short[1], { checked: false }, [textOf('todo_list', longWord, { checked: false })]),
    textOf('toggle_list', sentence, { collapsed: false }, [textOf('paragraph', mixed)]),
    textOf('toggle_list', short[0], { collapsed: true }, [textOf('paragraph', mixed)]),
    textOf('quote', mixed),
    textOf('quote', longWord),
    textOf('callout', mixed, { icon: '📌' }),
    textOf('callout', [sentence, ' ', longWord], { icon: '🪴', bgColor: 'velquist_them_color_tint7' }),
    textOf(
      'code',
      `# ${short[0]}\nfor room in rooms:\n  print(room, "1 to", boxes[room], sep=" … ")\n${longWord}()`,
      {
        language: 'python',
      },
    ),
    blockOf('math_equation', { formula: 'A = 2h\\,(a+b) - \\sum_{i=1}^{n} w_i h_i + \\frac{a^2+b^2}{c}' }),
    blockOf('math_equation', { formula: '\\frac{a}{2' }),
    blockOf('math_equation', { formula: '' }),
    blockOf('divider'),
    blockOf('image', { url: 'https://studio.example/room.svg' }),
    blockOf('image', { url: 'https://studio.example/room.svg', width: 140, align: 'right' }),
    blockOf('image', { url: 'https://missing.example/room.svg' }),
    blockOf('image', { url: '' }),
    blockOf('link_preview', { url: 'https://studio.example/plan/of/the/north/room' }),
    blockOf('link_preview', { url: 'https://missing.example/' }),
    {
      type: 'table',
      data: { colsLen: 2, rowsLen: 3, colDefaultWidth: 80, rowDefaultHeight: 40, colMinimumWidth: 40 },
      children: cells.flatMap((column, colPosition) =>
        column.map((words, rowPosition) => ({
          type: 'table/cell',
          data: { colPosition, rowPosition },
          children: [textOf('paragraph', words)],
        })),
      ),
    },
    blockOf('hologram'),
    textOf('paragraph', mixed),
  ];
}
