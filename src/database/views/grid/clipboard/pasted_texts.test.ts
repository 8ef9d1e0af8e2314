/*
 * Hands pairs of plain text and HTML, as a clipboard holds them, to pastedTexts and compares the
 * rows of cell texts that come back. The two tables of cases pass no column types, so each column
 * counts as text and no link is turned into its address. The later tests build their HTML from
 * small helpers, and those about addresses and notes pass types too, since the same page then
 * gives other texts. Where plain text and HTML disagree, the expected rows show which of them has
 * to win.
 */
import { expect, test } from 'vitest';
import { FieldType } from '~proto/field_pb.ts';
import { pastedTexts } from './pasted_texts.ts';

// Rows may differ in length: a line beside a table is a row of one text. The HTML may be left out,
// and then the plain text decides. With HTML, a single cell takes the plain text if both have the
// same words, which keeps the two blanks in "a  b"; quotation marks around it make the words
// differ, so the cell's own text is taken. Without a table, an element such as sup turns the
// choice to the HTML, which gives 10⁶ where the plain text says 106.
test.each<[string, { text: string; html?: string }, string[][]]>([
  ['a word', { text: 'tea' }, [['tea']]],
  ['a line with its end', { text: 'tea\r\n' }, [['tea']]],
  [
    'lines and tabs',
    { text: 'tea\t5\nmilk\t\n' },
    [
      ['tea', '5'],
      ['milk', ''],
    ],
  ],
  [
    'a spreadsheet’s cells, with lines, blanks of the source and merged ones',
    {
      text: '"two\nlines"\t5\nlong text\t\n',
      html:
        '<meta charset="utf-8"><style>td { color: red }</style><table><colgroup><col></colgroup>' +
        '<tr><td>two<br>lines</td><td>&nbsp;5 </td></tr><tr><td colspan="2">long\n   text</td></tr></table>',
    },
    [
      ['two\nlines', '5'],
      ['long text', ''],
    ],
  ],
  [
    'one cell of this app, whose own lines stay in it',
    { text: 'a  b\n\nc', html: '<table><tr><td><p>a  b</p><p><br></p><p>c</p></td></tr></table>' },
    [['a  b\n\nc']],
  ],
  [
    'a cell that another program has put in quotation marks',
    { text: '"a\nb"', html: '<table><tr><td>a<br>b</td></tr></table>' },
    [['a\nb']],
  ],
  [
    'such a cell without a table around it',
    { text: '"a\n""b"""', html: '<style>td { color: red }</style><span>a<br>"b"</span>' },
    [['a\n"b"']],
  ],
  [
    'a page on which a table is one thing among others',
    { text: 'Prices\ntea\t5', html: '<p>Prices</p><table><tr><td>tea</td><td>5</td></tr></table>' },
    [['Prices'], ['tea', '5']],
  ],
  [
    'a spreadsheet’s text alone, in which cells have lines and quotation marks of their own',
    { text: '"two\n""small"" lines"\t5\r\n"tea"\t"\n' },
    [
      ['two\n"small" lines', '5'],
      ['"tea"', '"'],
    ],
  ],
  ['what somebody has said', { text: '"tea\nmilk"' }, [['"tea'], ['milk"']]],
  [
    'a list of this app, without its signs',
    {
      text: '• tea\n• milk',
      html: `<div data-copy='{"words":"tea\\nmilk"}'><ul><li>tea</li><li>milk</li></ul></div>`,
    },
    [['tea'], ['milk']],
  ],
  [
    'a sentence whose raised digits and formulas the plain text doesn’t tell',
    {
      text: 'Take\n3\n4\n of 106 units',
      html: '<p>Take <math><mfrac><mn>3</mn><mn>4</mn></mfrac></math> of 10<sup>6</sup> units</p>',
    },
    [[String.raw`Take \frac{3}{4} of 10⁶ units`]],
  ],
  [
    'a page with raised digits, whose headings and lines stay apart',
    { text: '', html: '<h1>Rome</h1><h2>Area</h2><p>1285 km<sup>2</sup></p>Lazio' },
    [['Rome'], ['Area'], ['1285 km²'], ['Lazio']],
  ],
  [
    'cells with signs of fonts without letters',
    {
      text: 'à\t5 mg',
      html: '<table><tr><td><font face="Wingdings">à</font></td><td>5 <font face="Symbol">m</font>g</td></tr></table>',
    },
    [['→', '5 μg']],
  ],
  [
    'such signs in a sentence',
    { text: 'Ann à Ben', html: '<p>Ann <span style="font-family:Wingdings">à</span> Ben</p>' },
    [['Ann → Ben']],
  ],
  ['a picture', { text: '', html: '<img src="tea.png" alt="Tea">' }, [['']]],
])('%s', (_, { text, html = '' }, cells) => {
  // The empty default stands for a clipboard that has no HTML.
  expect(pastedTexts({ text, html })).toEqual(cells);
});

// Here the HTML is required, as the tables in it settle the rows. A merged cell gives its text
// once and empty texts for the rest of its place: below "Sunday" the row starts with '', so 10:30
// stays in the second column, though the plain text has it first. Struck words go where a
// correction follows them, so "£4,2004,900" becomes "£4,900", but a lone struck "no" stays.
test.each<[string, { text: string; html: string }, string[][]]>([
  [
    'lines in a cell, under a heading',
    {
      text: 'Timetable\n8:00\nto 9:30\tAlgebra\nEnd',
      html: '<h1>Timetable</h1><div><table><tr><td>8:00<br>to 9:30</td><td>Algebra</td></tr></table></div><p>End</p>',
    },
    [['Timetable'], ['8:00\nto 9:30', 'Algebra'], ['End']],
  ],
  [
    'merged cells between headings, of which the plain text knows nothing',
    {
      text: 'Services\nWeek 10\nSunday\t8:00\t40\n10:30\t120\nMonday\tnone\nHall\nhired',
      html:
        '<h2>Services</h2><h3>Week 10</h3><table><tr><td rowspan="2">Sunday</td><td>8:00</td><td>40</td></tr>' +
        '<tr><td>10:30</td><td>120</td></tr><tr><td>Monday</td><td colspan="2">none</td></tr></table>' +
        '<dl><dt>Hall</dt><dd>hired</dd></dl>',
    },
    [
      ['Services'],
      ['Week 10'],
      ['Sunday', '8:00', '40'],
      ['', '10:30', '120'],
      ['Monday', 'none', ''],
      ['Hall'],
      ['hired'],
    ],
  ],
  [
    'two tables with names',
    {
      text: 'May\nAnn\t1\n\nJune\nBen\t2',
      html: ['May</caption><tr><td>Ann<td>1', 'June</caption><tr><td>Ben<td>2']
        .map((rows) => `<table><caption>${rows}</table>`)
        .join(''),
    },
    [['May'], ['Ann', '1'], ['June'], ['Ben', '2']],
  ],
  [
    'what only elements and styles set apart in a cell, and the letter of a code',
    {
      text: '3 May\n19:30\tAnn\nHill\tParry\n2\tA4',
      html:
        '<table><tr><td><time style="display: block">3 May</time><time style="display: block">19:30</time></td>' +
        '<td><h4>Ann</h4><h5>Hill</h5></td><td><div style="display: flex"><span>Parry</span><span>2</span></div></td>' +
        '<td><b>A</b>4</td></tr></table>',
    },
    [['3 May\n19:30', 'Ann\nHill', 'Parry\n2', 'A4']],
  ],
  [
    'corrections, and what is only struck through',
    {
      text: '£4,2004,900\t1210\tno tea',
      html: '<table><tr><td>£<del>4,200</del><ins>4,900</ins></td><td><ins>12</ins><del>10</del></td><td><del>no</del> tea</td></tr></table>',
    },
    [['£4,900', '12', 'no tea']],
  ],
  [
    'corrections of a shop, and those that were pasted into a document before',
    {
      text: '£10 £8\t1012',
      html: '<table><tr><td><del>£10</del> <ins>£8</ins></td><td><del>10</del><u>12</u></td></tr></table>',
    },
    [['£8', '12']],
  ],
  [
    'corrections of a word processor and a shop, each with elements around it, and a word struck at the beginning',
    {
      text: '850900\t£10 Price before: £10. £8\tno tea, but milk',
      html:
        '<table><tr><td><span class=msoDel><del cite="mailto:Ann">850</del></span><span class=msoIns><ins cite="mailto:Ann">900</ins></span></td>' +
        '<td><del><b>£</b>10</del> <span style="position: absolute; height: 1px; width: 1px">Price before: £10.</span><ins><b>£</b>8</ins></td>' +
        '<td><del>no</del> tea, <u>but</u> milk</td></tr></table>',
    },
    [['900', '£8', 'no tea, but milk']],
  ],
  [
    'empty cells of an office’s spreadsheet, which it joins, also below a long text',
    {
      text: 'tea\t\t\t5\na long text\t\t\t6\n',
      html:
        "<table><tr><td>tea</td><td colspan=2 style='mso-ignore:colspan'></td><td>5</td></tr>" +
        "<tr><td colspan=3 style='height:15.0pt;mso-ignore:colspan'>a long text</td><td>6</td></tr></table>",
    },
    [
      ['tea', '', '', '5'],
      ['a long text', '', '', '6'],
    ],
  ],
])('tables of a page come as one sees them: %s', (_, copied, cells) => {
  expect(pastedTexts(copied)).toEqual(cells);
});

// Whole rows are compared up to the last of the 2,100, so a shift that begins only far down the
// sheet shows as well.
test('the last rows of a long sheet have their values in the same columns as the first', () => {
  // Each row has 1 + 12 + 1 = 14 texts, with the 5 at index 13.
  const rows = Array.from({ length: 2_100 }, (_, row) => [`day ${row}`, ...Array<string>(12).fill(''), '5']);
  const empty = "<td colspan=12 style='mso-ignore:colspan'></td>";
  // Only the day comes from the row. The 12 and the 5 are written out again in the HTML, so a
  // change to either must be made in both places.
  const html = `<table>${rows.map(([day]) => `<tr><td>${day}</td>${empty}<td>5</td></tr>`).join('')}</table>`;
  expect(pastedTexts({ text: '', html })).toEqual(rows);
});

test('remarks of a word processor stay out of a line, though its plain text has them', () => {
  // There is no table here, so the plain text with its "[AB1]" would be used if the remark didn't
  // turn the choice to the HTML.
  const html = '<p>90<span class=MsoCommentReference><a>[AB1]</a></span> guests</p>';
  expect(pastedTexts({ text: '90[AB1] guests', html })).toEqual([['90 guests']]);
});

// Read as tabbed text, "·\ttea" would be two cells. The bare dot goes, while "§ 3" stays before
// its words, with a single blank between them.
test('the items of a word processor come without their signs, which stand before tabs in its text', () => {
  const item = (sign: string, words: string) =>
    `<p style="mso-list:l0 level1 lfo1"><span style="mso-list:Ignore">${sign}<span>&nbsp; </span></span>${words}</p>`;
  const items = item('·', 'tea') + item('§ 3', 'cups');
  expect(pastedTexts({ text: '·\ttea\n§ 3\tcups', html: items })).toEqual([['tea'], ['§ 3 cups']]);
  // The same items inside a table cell share that cell, parted by a line break, instead of taking
  // a row each.
  const html = `<table><tr><td>${items}</td><td>5</td></tr></table>`;
  expect(pastedTexts({ text: '', html })).toEqual([['tea\n§ 3 cups', '5']]);
});

test('a column of addresses gets where a link leads, and the others its words', () => {
  const link = (words: string) => `<a href="https://x.de/7b">${words}</a>`;
  // Only a link that makes up all words of its cell gives its address. Bold type and a blank
  // around it don't matter, "See" before it does, and one that leads to a place within the page
  // leaves its words.
  const cells = [link('Home'), ` <b>${link('Home')}</b>`, `See ${link('Home')}`, '<a href="#b">x</a>'];
  const html = `<table><tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr></table>`;
  const types = [FieldType.RichText, FieldType.URL, FieldType.URL, FieldType.URL];
  expect(pastedTexts({ text: '', html }, types)).toEqual([['Home', 'https://x.de/7b', 'See Home', 'x']]);
  // Without a table the type of the first column decides, so the same link gives "Home" for a text
  // and the address for a column of addresses.
  const alone = { text: 'Home', html: link('Home') };
  expect([pastedTexts(alone, types), pastedTexts(alone, [FieldType.URL])]).toEqual([
    [['Home']],
    [['https://x.de/7b']],
  ]);
});

test('a footnote stands where its sign is, or behind the first text of its row, and takes no row of its own', () => {
  // The sign in the text and the one before the note link to each other, which is why both names
  // are passed, in opposite order.
  const sign = (to: string, from: string) => `<a href="#_${to}" name="_${from}"><span>[1]</span></a>`;
  const noteBelow = `<div style='mso-element:footnote-list'><br><hr><div id=ftn1><p>${sign('ref', 'ftn1')} 50 for heating</p></div></div>`;
  const rent = `850${sign('ftn1', 'ref')}`;
  const table = `<table><tr><td>Rent</td><td>${rent}</td></tr><tr><td>Power</td><td>60</td></tr></table>`;
  const copied = { text: 'Rent\t850[1]\nPower\t60\n\n[1] 50 for heating', html: table + noteBelow };
  // A number has no room for the note, so it moves behind "Rent", the first text of that row, and
  // 850 stays bare. Of "[1] 50 for heating" the sign is cut off before the rest goes into
  // brackets.
  expect(pastedTexts(copied, [FieldType.RichText, FieldType.Number])).toEqual([
    ['Rent (50 for heating)', '850'],
    ['Power', '60'],
  ]);
  // Without types the column counts as text, so the note stays right where its sign was.
  const line = { text: '850[1] a month\n\n[1] 50 for heating', html: `<p>${rent} a month</p>${noteBelow}` };
  expect(pastedTexts(line)).toEqual([['850 (50 for heating) a month']]);
});

test('the sign of a page’s note stays in a text and out of a number', () => {
  // The link inside is what makes raised words the sign of a note. The 6 of 10⁶ has none, so it
  // stays even in a column of numbers.
  const note = (sign: string) => `<sup><a href="https://e.org/#note">${sign}</a></sup>`;
  const html = `<table><tr><td>Rome${note('[1]')}</td><td>2,748${note('[a]')}${note('2')}</td><td>10<sup>6</sup></td></tr></table>`;
  const types = [FieldType.RichText, FieldType.Number, FieldType.Number];
  // Both signs behind 2,748 are dropped and not moved to "Rome": only the words of a footnote,
  // which start with a blank, are moved.
  expect(pastedTexts({ text: '', html }, types)).toEqual([['Rome[1]', '2,748', '10⁶']]);
  // The same holds without a table, where the plain text still has "[a]".
  expect(pastedTexts({ text: '2,748[a]', html: `2,748${note('[a]')}` }, [FieldType.Number])).toEqual([
    ['2,748'],
  ]);
});
