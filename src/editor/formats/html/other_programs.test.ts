/*
 * Feeds HTML in the manner of word processors, spreadsheets, mail programs, chats and web pages to
 * the reader, and compares the document that comes out with a small plain notation. Two functions
 * that call each other walk down the tree of blocks: depth becomes indent, the kind of a block
 * becomes a sign, and a table's row becomes one line. The large table of cases covers the markup
 * of single programs, partly built by small helpers. The tests after it build their HTML by
 * repetition, to see that deep nesting, great size and absurd spans neither lose nor repeat words.
 */
import { expect, test } from 'vitest';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { types } from '../testing/sample_page.ts';
import { htmlToDocument } from './read_html.ts';

/**
 * Signs that are the same for all blocks of a type; those that depend on attributes are worked out
 * below. The space after a sign belongs to it, so code has its words right behind the backticks. A
 * type that is missing here shows its words alone, just as a paragraph does, so a new type needs a
 * sign before a test can tell the two apart.
 */
const signs: { readonly [type: string]: string } = {
  bulleted_list: '- ',
  quote: '> ',
  divider: '---',
  code: '```',
};

/** The blocks as a person sees them: a table's row is a line, with a bar between its cells. */
function shown(node: Node, depth = 0): string[] {
  // A type that isn't known gives an empty object here, so such a node has no grid and goes on as
  // an ordinary line instead of throwing.
  const { grid } = types.named(node.type) ?? {};
  // A table has no line of its own, and its rows take no indent, however deep it stands. The
  // blocks in a cell are joined with "/", so two paragraphs and a number give "Tent/(green)|90".
  // Merged cells show their words in the first place they cover and leave the others empty: a
  // "City" over two rows, beside "2026" over two columns, gives "City|2026||Sum" and then
  // "|May|June|". Bars therefore count the columns, and an empty place must stay in the expected
  // line.
  if (grid) {
    return grid.rowsOf(node).map((cells) => cells.map((cell) => shownBelow(cell!).join('/')).join('|'));
  }
  // An item without a number of its own shows "1.", whatever its place in the list. That is why
  // "3. Pack" is followed by "1. Leave", though the source says "4.": only the item that begins
  // the list holds a number, and the next one goes on from it. A different number in the middle of
  // an expected list means that the item had to store it, as after a paragraph that breaks the
  // list. Of a picture's address the first 20 characters are shown, which cuts a long data address
  // down to its kind.
  const sign =
    node.type === 'heading'
      ? `${'#'.repeat(Number(node.attributes.level))} `
      : node.type === 'numbered_list'
        ? `${attributeOf(node.attributes, 'number') ?? 1}. `
        : node.type === 'todo_list'
          ? `[${node.attributes.checked ? 'x' : ' '}] `
          : node.type === 'image'
            ? `(${String(attributeOf(node.attributes, 'url')).slice(0, 20)})`
            : (signs[node.type] ?? '');
  // A line break inside a block becomes "/", so that one block stays one line of the result. Code
  // with the lines "f() {", an empty one, "  a()" and "}" comes out as "f() {//  a()/}". A slash
  // that stands in the words looks the same, and so does the seam between two blocks in a cell.
  // Blocks without text, such as a divider, give an empty string.
  const text = (node.delta?.toPlainText() ?? '').replaceAll('\n', '/');
  // A block comes before its children, each two spaces further in than the block itself. Spaces at
  // the start of the text are kept too, so an expected "  f()" may be a block at the outermost
  // level whose own words begin with two spaces. Keep that in mind when reading the expected
  // lines: only the signs and the lines before them tell an indent from such a text.
  return [`${'  '.repeat(depth)}${sign}${text}`, ...shownBelow(node, depth + 1)];
}
/**
 * Leaves out the node itself, so the root of a document and the cells of a table add no line of
 * their own. The depth starts at zero again for each cell, which keeps indents out of a row unless
 * the cell has nested blocks. The function above may use this constant before its line, because
 * both are first called when the tests run.
 */
const shownBelow = (node: Node, depth = 0): string[] => node.children.flatMap((child) => shown(child, depth));

/** As a word processor writes an item: a mere line that begins with its sign. */
const item = (sign: string, level: number, text: string, font = 'Symbol') => `
<p class=MsoListParagraphCxSpMiddle style='margin-left:${level * 0.5}in;text-indent:-.25in;mso-list:l${level} level${level} lfo1'><![if !supportLists]><span
style='font-family:${font};mso-fareast-font-family:${font}'><span style='mso-list:Ignore'>${sign}<span
style='font:7.0pt "Times New Roman"'>&nbsp;&nbsp;&nbsp;&nbsp;&nbsp;&nbsp; </span></span></span><![endif]>${text}<o:p></o:p></p>`;

/** The same in a mail that another program shows. */
const mailedItem = (sign: string, margin: string, text: string) =>
  `<p class="m_1MsoListParagraph" style="margin-left: ${margin};"><u></u><span style="font-family: Symbol;"><span>${sign}<span style="font: 7pt &quot;Times New Roman&quot;;">&nbsp;&nbsp; </span></span></span><u></u>${text}<u></u></p>`;

/**
 * Each item is a whole list in a wrapper of its own, so nesting can be read only from the level on
 * the item and the count only from the start of the list. With start 2, "Leave" still shows "1.",
 * since it goes on from "Pack" across the deeper items; "Arrive" comes after a paragraph and so
 * keeps its 3. The blank in the last span must not reach the text of the item.
 */
const webItem = (tag: string, level: number, number: number, text: string) =>
  `<div class="ListContainerWrapper"><${tag} role="list" start="${number}"><li data-aria-level="${level}" role="listitem"><p><span>${text}</span><span>&nbsp;</span></p></li></${tag}></div>`;

/**
 * Only the opening tag: whoever uses it has to write the end of the table as well. Such tables
 * mostly lay out the mail and should vanish, leaving their words as lines, while the one with
 * items and prices stays a table. Its narrow columns of blanks are dropped, so three columns in
 * the source are two in "Item|Price". A table of a single row becomes a line with a tab, "To pay",
 * then "5.00".
 */
const mailTable = "<table width='100%' cellpadding=0 cellspacing=0 border=0>";

// Each case has a name, the HTML and the expected lines. Two kinds of expectation need arithmetic.
// Margins give the level of mailed items at half an inch a step: 72pt / 36 = 2 and 1.27cm / 1.27 =
// 1, while a slide's .25in / 0.5 = 0.5 rounds to 1 and .75in to 2. Letters are read by what came
// before: "i)" one paragraph after "h)" is 9, but "v)" after two paragraphs begins anew as the
// numeral 5. Counts with words, such as "§ 1", stay in the text.
test.each<[string, string, string[]]>([
  [
    'lists of a word processor, with an empty line and a heading that has a number',
    `<html xmlns:o="urn:schemas-microsoft-com:office:office"><head><style>@list l0:level1{}</style></head><body lang=EN>
<!--StartFragment--><h1 style='mso-list:l3 level1 lfo2'><![if !supportLists]><span style='mso-list:Ignore'>1.<span>&nbsp;&nbsp; </span></span><![endif]>Trip<o:p></o:p></h1>
<p class=MsoNormal>We take<span style='mso-spacerun:yes'>  </span>along:<o:p></o:p></p>
${item('·', 1, 'a <b>tent</b>')}${item('o', 2, 'its poles', '"Courier New"')}${item('§', 3, 'all four', 'Wingdings')}${item('·', 1, 'a stove')}
<p class=MsoNormal><o:p>&nbsp;</o:p></p>
${item('3.', 1, 'Pack')}${item('a.', 2, 'the car')}${item('4.', 1, 'Leave')}<!--EndFragment--></body></html>`,
    [
      '# 1. Trip',
      'We take along:',
      '- a tent',
      '  - its poles',
      '    - all four',
      '- a stove',
      '',
      '3. Pack',
      '  1. the car',
      '1. Leave',
    ],
  ],
  [
    'a list of a word processor whose lower items are real ones, and the other way round',
    `${item('·', 1, 'tent')}<ul type=disc><ul type=circle><li class=MsoNormal style='mso-list:l0 level2 lfo1'>poles</li><ul type=square><li class=MsoNormal style='mso-list:l0 level3 lfo1'>all four</li></ul></ul><li class=MsoNormal style='mso-list:l0 level1 lfo1'>stove</li></ul>${item('o', 2, 'gas')}<p class=MsoNormal>And</p><ul><li class=MsoNormal style='mso-list:l1 level1 lfo2'>tea</li></ul>${item('o', 2, 'green')}`,
    ['- tent', '  - poles', '    - all four', '- stove', '  - gas', 'And', '- tea', '  - green'],
  ],
  [
    'a list with letters, and with a line behind each item',
    `${item('a)', 1, 'Rent')}<p class=MsoNormal>each month</p>${item('b)', 1, 'Heating')}${item('ii.', 2, 'gas')}<p class=MsoNormal>or</p>${item('iii.', 2, 'wood')}<p class=MsoNormal>so far</p>${item('c)', 1, 'Water')}<p class=MsoNormal>And</p><p class=MsoNormal>then</p>${item('i)', 2, 'tea')}`,
    [
      '1. Rent',
      'each month',
      '2. Heating',
      '  2. gas',
      '  or',
      '  3. wood',
      'so far',
      '3. Water',
      'And',
      'then',
      '1. tea',
    ],
  ],
  [
    'a list whose letter could be a numeral',
    `${item('h)', 1, 'a')}<p>b</p>${item('i)', 1, 'c')}<p>d</p><p>e</p>${item('v)', 1, 'f')}`,
    ['8. a', 'b', '9. c', 'd', 'e', '5. f'],
  ],
  [
    'lists with the numbers of those around them, and in other scripts',
    `${item('2.', 1, 'a')}${item('2.1.', 2, 'b')}${item('2.2.', 2, 'c')}<p>d</p>${item('2.3.', 2, 'e')}<h2>f</h2>${item('а)', 1, 'g')}<p>h</p>${item('б)', 1, 'i')}<h2>j</h2>${item('一、', 1, 'k')}`,
    ['2. a', '  1. b', '  1. c', '  d', '  3. e', '## f', '1. g', 'h', '2. i', '## j', '1. k'],
  ],
  [
    'lists that count in words, as statutes and minutes do, and one without dots',
    `${item('§ 1', 1, 'Name')}${item('(1)', 2, 'Tea')}${item('(2)', 2, 'Bun')}${item('§ 2', 1, 'Aim')}<h2>Then</h2>${item('TOP 1', 1, 'Cash')}${item('Art. 2.', 1, 'Vote')}${item('1st', 1, 'Ann')}<h2>So</h2>${item('01', 1, 'a')}${item('02', 1, 'b')}`,
    [
      '§ 1 Name',
      '1. Tea',
      '1. Bun',
      '§ 2 Aim',
      '## Then',
      'TOP 1 Cash',
      'Art. 2. Vote',
      '1st Ann',
      '## So',
      '1. a',
      '1. b',
    ],
  ],
  [
    'a shop, with words that only screen readers have',
    `<p>12 €<span style="clip: rect(1px, 1px, 1px, 1px); height: 1px; position: absolute !important; width: 1px;">Price: 12 €.</span> <a href="https://shop.example">More<span style="position: absolute; width: 1px; height: 1px;">about tea</span></a></p><table><caption style="position: absolute; width: 1px; height: 1px;">Specs</caption><tr><td>Size</td><td>1 l<span style="position: absolute; width: 1px; height: 1px;">itres</span></td></tr></table>`,
    ['12 € More', 'Size|1 l'],
  ],
  [
    'signs of fonts that have no letters: of a dose, an arrow and a smile, but no French word',
    `<p class=MsoNormal><span style='font-family:Symbol;mso-ascii-font-family:Calibri;mso-char-type:symbol'><span style='mso-char-type:symbol'>£</span></span> 5 <font face="Symbol">m</font>g <span style='font-family:Wingdings;mso-ascii-font-family:Calibri'>à <span style='font-family:Calibri'>à la carte</span></span> <span style="color: red; font-family: Wingdings, sans-serif">&#xf04a;</span></p>${item('§', 1, 'tea', 'Wingdings')}`,
    ['≤ 5 μg → à la carte ☺', '- tea'],
  ],
  [
    'inner items of a list, copied alone',
    `<ul><ol start="2"><li>a</li><li>b</li></ol><li>c</li></ul><ol><li style="list-style-type: none"> <ol><li>d</li></ol></li></ol>`,
    ['2. a', '1. b', '- c', '1. d'],
  ],
  [
    'pictures that only the other program has',
    `<p class=MsoNormal><img width=301 height=200 src="file:///C:/Temp/clip_image001.png" alt="Cup and saucer on table"><img width=120 height=90 src="/cake.png" alt="Cupcake"> Tea <img src="cid:1" alt="🫖"><img src="cid:2" alt="1️⃣"></p>`,
    ['Tea 🫖1️⃣', '(about:invalid)', '(about:invalid)'],
  ],
  [
    'a table of a word processor',
    `<table class=MsoTableGrid border=1 style='border-collapse:collapse;mso-yfti-tbllook:1184'>
 <tr style='mso-yfti-irow:0'><td width=301 colspan=2 valign=top><p class=MsoNormal>Cost<o:p></o:p></p></td><td><p class=MsoNormal><o:p>&nbsp;</o:p></p></td></tr>
 <tr><td><p class=MsoNormal>Tent<o:p></o:p></p><p class=MsoNormal>(green)<o:p></o:p></p></td><td><p class=MsoNormal>90</p></td><td><p class=MsoNormal>paid</p></td></tr></table>`,
    ['Cost||', 'Tent/(green)|90|paid'],
  ],
  [
    'merged cells of a spreadsheet, and the row that only tells its widths',
    `<table border=0 cellpadding=0 cellspacing=0 width=256 style='border-collapse:collapse;width:192pt'>
<!--StartFragment--><col width=64 span=4 style='width:48pt'>
 <tr height=20 style='height:15.0pt'><td rowspan=2 height=40 class=xl65 width=64>City</td><td colspan=2 class=xl65 width=128>2026</td><td rowspan=2 class=xl65>Sum</td></tr>
 <tr height=20 style='height:15.0pt'><td height=20>May</td><td>June</td></tr>
 <tr height=20><td height=20>Rome</td><td align=right x:num>1</td><td align=right x:num>2</td><td align=right x:num>3</td></tr>
 <![if supportMisalignedColumns]><tr height=0 style='display:none'><td width=64></td><td width=64></td><td width=64></td><td width=64></td></tr><![endif]>
<!--EndFragment--></table>`,
    ['City|2026||Sum', '|May|June|', 'Rome|1|2|3'],
  ],
  [
    'merged cells of a spreadsheet over a row that is hidden',
    `<table><tr height=20><td rowspan=3 height=40>Rent</td><td>Jan</td><td>850</td></tr>
 <tr height=0 style='display:none;mso-height-source:userset'><td height=0>Feb</td><td>855</td></tr>
 <tr height=20><td height=20>Mar</td><td>860</td></tr><tr height=20><td height=20>Power</td><td>Jan</td><td>60</td></tr></table>`,
    ['Rent|Jan|850', '|Mar|860', 'Power|Jan|60'],
  ],
  [
    'merged cells of a spreadsheet that begin in a hidden row',
    `<table><tr height=0 style='display:none'><td rowspan=3>Rent</td><td>Jan</td><td colspan=2 rowspan=3>Ann</td></tr>
 <tr height=20><td>Feb</td></tr><tr height=20><td>Mar</td></tr>
 <tr height=20><td>Power</td><td>Jan</td><td>Ben</td><td>paid</td></tr></table>`,
    ['Rent|Feb|Ann|', '|Mar||', 'Power|Jan|Ben|paid'],
  ],
  [
    'merged cells of a spreadsheet over columns that are hidden',
    `<table><col width=64 span=2><col width=0 style='display:none'><col width=0 style='display:none'><col width=64>
 <tr height=20><td>Item</td><td>Ann</td><td colspan=3>Sum</td></tr><tr height=20><td>Tea</td><td>x</td><td>1.10</td><td style='display:none'>2</td><td>5</td></tr></table>`,
    ['Item|Ann|Sum', 'Tea|x|5'],
  ],
  [
    'merged cells of a spreadsheet that begin in a hidden column',
    `<table><col><col style='display:none'><col><tr><td>Tea</td><td colspan=2>5</td></tr><tr><td>Bun</td><td colspan=2>3</td></tr></table>`,
    ['Tea|5', 'Bun|3'],
  ],
  [
    'merged cells of a word processor, and the row that only tells its widths',
    `<table class=MsoTableGrid><tr><td rowspan=2>Room</td><td colspan=2>Cost</td></tr><tr><td>net</td><td>gross</td></tr>
 <![if !supportMisalignedColumns]><tr height=0><td width=103 style='border:none'></td><td width=52 style='border:none'></td><td width=52></td></tr><![endif]></table>`,
    ['Room|Cost|', '|net|gross'],
  ],
  [
    'an online spreadsheet',
    `<meta charset='utf-8'><google-sheets-html-origin><style type="text/css"><!--td {border: 1px solid #cccccc;}br {mso-data-placement:same-cell;}--></style><table xmlns="http://www.w3.org/1999/xhtml" cellspacing="0" cellpadding="0" dir="ltr" border="1" data-sheets-root="1"><colgroup><col width="100"/><col width="100"/></colgroup><tbody><tr style="height:21px;"><td style="overflow:hidden;" rowspan="1" colspan="2" data-sheets-value="{&quot;1&quot;:2,&quot;2&quot;:&quot;Tea&quot;}">Tea</td></tr><tr style="height:21px;"><td style="overflow:hidden;">green<br/>leaves</td><td data-sheets-value="{&quot;1&quot;:3}">3</td></tr></tbody></table>`,
    ['Tea|', 'green/leaves|3'],
  ],
  [
    'a free spreadsheet, with a single cell',
    '<html><body><table cellspacing="0" border="0"><colgroup width="85"></colgroup><tr><td height="17" align="right" sdval="42" sdnum="1033;"><font face="Liberation Sans">42</font></td></tr></table></body></html>',
    ['42'],
  ],
  [
    'a free spreadsheet, with a remark on a cell',
    '<table><tr><td>Hall</td><td sdval="90"><a class="comment-indicator"></a><comment>ask Ann, 2019</comment>90</td></tr></table>',
    ['Hall|90'],
  ],
  [
    'a word processor, with a remark beside the text and below it',
    `<body lang=EN><!--StartFragment--><p class=MsoNormal>Room for <a style='mso-comment-reference:AB_1'>90</a><span
class=MsoCommentReference><span style='font-size:8.0pt'><![if !supportAnnotations]><a class=msocomanchor href="#_msocom_1"
name="_msoanchor_1">[AB1]</a><![endif]><span style='mso-special-character:comment'>&nbsp;</span></span></span> guests<o:p></o:p></p>
<!--EndFragment--><div style='mso-element:comment-list'><![if !supportAnnotations]><hr class=msocomoff align=left size=1
width="33%"><![endif]><div style='mso-element:comment'><div id="_com_1" class=msocomtxt><p class=MsoCommentText>ask Ann, 2019</p></div></div></div></body>`,
    ['Room for 90 guests'],
  ],
  [
    'a free word processor',
    `<html><body lang="en" dir="ltr"><h2 class="western">Plan</h2><ol start="3"><li><p style="line-height: 100%; margin-bottom: 0cm">walk</p></li><ul><li><p>slowly</p></li></ul><li><p>rest</p></li></ol><p><br/><br/></p></body></html>`,
    ['## Plan', '3. walk', '  - slowly', '1. rest', '', ''],
  ],
  [
    'a free word processor, with a footnote that only a style sets apart from its sign',
    `<p>Rent: 850<a class="sdfootnoteanc" name="sdfootnote1anc" href="#sdfootnote1sym"><sup>1</sup></a></p><div id="sdfootnote1"><p class="sdfootnote"><a class="sdfootnotesym" name="sdfootnote1sym" href="#sdfootnote1anc">1</a>50 for heating</p></div>`,
    ['Rent: 850¹', '1 50 for heating'],
  ],
  [
    'an online word processor, with a list to tick off',
    `<meta charset='utf-8'><b style="font-weight:normal;" id="docs-internal-guid-1"><p dir="ltr" style="line-height:1.38;"><span style="font-size:11pt;font-weight:400;white-space:pre-wrap;">Hello </span><span style="font-weight:700;white-space:pre-wrap;">you</span></p><br /><ul style="margin-top:0;"><li dir="ltr" role="checkbox" aria-checked="true" style="list-style-type:none;" aria-level="1"><img src="data:image/png;base64,iVBORw0KGgo=" width="17.6px" height="17.6px" alt="checked" aria-roledescription="checkbox" /><p dir="ltr" role="presentation"><span style="white-space:pre-wrap;">tea</span></p></li></ul><ul><li dir="ltr" aria-level="1"><p role="presentation"><span>a</span></p></li><ul><li aria-level="2"><p role="presentation"><span>b</span></p></li></ul></ul></b>`,
    ['Hello you', '', '[x] tea', '- a', '  - b'],
  ],
  [
    'a task whose box stands before its line',
    '<ul data-type="taskList"><li data-checked="true"><label><input type="checkbox" checked><span></span></label><div><p>tea</p></div></li></ul>',
    ['[x] tea'],
  ],
  [
    'an office on the web, where each item is a list of its own, and a heading a paragraph',
    `<div><p role="heading" aria-level="1"><span>Trip</span><span>&nbsp;</span></p></div>${[
      webItem('ol', 1, 1, 'Pack'),
      webItem('ol', 2, 1, 'the car'),
      webItem('ul', 3, 1, 'its roof'),
      webItem('ol', 2, 2, 'the bikes'),
      webItem('ol', 1, 2, 'Leave'),
    ].join('')}<div><p>Then</p></div>${webItem('ol', 1, 3, 'Arrive')}`,
    [
      '# Trip',
      '1. Pack',
      '  1. the car',
      '    - its roof',
      '  1. the bikes',
      '1. Leave',
      'Then',
      '3. Arrive',
    ],
  ],
  [
    'a chat, where the items of each level are a list of their own',
    `<ol data-indent="0"><li data-stringify-indent="0">Room</li></ol><ul data-indent="1"><li data-stringify-indent="1">projector</li><li data-stringify-indent="1">chairs</li></ul><ol data-indent="0"><li data-stringify-indent="0">Food</li></ol><p>And</p><ol data-indent="0"><li data-stringify-indent="0">Music</li></ol>`,
    ['1. Room', '  - projector', '  - chairs', '1. Food', 'And', '1. Music'],
  ],
  [
    'tasks of notes that are kept in Markdown',
    '<ul><li>[x]  pack <b>all</b></li><li>[ ]  leave<ul><li>[ ]  early</li></ul></li><li>[1] a note</li></ul>',
    ['[x] pack all', '[ ] leave', '  [ ] early', '- [1] a note'],
  ],
  [
    'tasks of a wiki',
    `<div data-node-type="actionList"><div data-task-local-id="a" data-task-state="DONE">book <b>the</b> room</div><div data-task-local-id="b" data-task-state="TODO">call Ann</div></div>`,
    ['[x] book the room', '[ ] call Ann'],
  ],
  [
    'a mail of an office, with what it answers',
    `<div class=WordSection1><p class=MsoNormal>Yes!<o:p></o:p></p><div><div style='border:none;border-top:solid #E1E1E1 1.0pt;padding:3.0pt 0in 0in 0in'><p class=MsoNormal><b>From:</b> Ann<br><b>Subject:</b> Tea<o:p></o:p></p></div></div><p class=MsoNormal>Coming?<o:p></o:p></p></div>`,
    ['Yes!', 'From: Ann/Subject: Tea', 'Coming?'],
  ],
  [
    'a mail with lists that are some, in a style that says so again',
    `<div class=WordSection1><ul style='margin-top:0in' type=disc><li class=MsoListParagraph style='margin-left:0in;mso-list:l0 level1 lfo1'>tea<o:p></o:p></li><ul style='margin-top:0in' type=circle><li class=MsoListParagraph style='mso-list:l0 level2 lfo1'><p class=MsoNormal>green</p></li></ul></ul><ol start=2 type=1><li class=MsoNormal style='mso-list:l1 level1 lfo2'>cups</li></ol></div>`,
    ['- tea', '  - green', '2. cups'],
  ],
  [
    'lists in the mail of an office, in a web mailer',
    `<p>Hi</p>${mailedItem('·', '36pt', 'tea')}${mailedItem('o', '72pt', 'green')}${mailedItem('1.', '1.27cm', 'Ann')}${mailedItem('a)', '1in', 'Ben')}<p>The <span style="font: 7pt &quot;Times New Roman&quot;;">&nbsp;</span>end</p>`,
    ['Hi', '- tea', '  - green', '1. Ann', '  1. Ben', 'The end'],
  ],
  [
    'a mail of a phone, with what it answers and a picture between the words',
    `<html><head><meta http-equiv="content-type" content="text/html; charset=utf-8"></head><body dir="auto">Look:<div><br></div><div><img src="data:image/jpeg;base64,/9j/" alt="IMG_1.jpeg"></div><div>Nice?<br><div dir="ltr"><br><blockquote type="cite">On 5 May, Ann wrote:<br><br></blockquote></div><blockquote type="cite"><div dir="ltr">Hi<div>there</div></div></blockquote></div></body></html>`,
    ['Look:', '', '(data:image/jpeg;base)', 'Nice?', '', '> On 5 May, Ann wrote:/', '> Hi', '> there'],
  ],
  [
    'a plain mail, whose last line has an end, with what it answers',
    `<p>Yes</p><blockquote type="cite"><pre class="moz-quote-pre" wrap="">Hi\nthere\n</pre><blockquote type="cite"><pre class="moz-quote-pre" wrap="">Tea?\n</pre></blockquote></blockquote>`,
    ['Yes', '> Hi/there', '> Tea?'],
  ],
  [
    'a mail of a web mailer',
    `<div dir="ltr"><div>Yes!</div><div><br></div><div>Ben</div></div><br><div class="gmail_quote"><div dir="ltr" class="gmail_attr">Ann wrote:<br></div><blockquote class="gmail_quote" style="margin:0px 0px 0px 0.8ex"><div dir="ltr">Coming? <img alt="🫖" src="https://mail.example/e/1fad6" style="width: 1.2em"></div></blockquote></div>`,
    ['Yes!', '', 'Ben', '', 'Ann wrote:', '> Coming? 🫖'],
  ],
  [
    'a slide, whose signs stand right before the words',
    `<div style='margin-left:.25in;text-indent:-.25in'><span><span style='mso-special-format:bullet;font-family:Arial'>•</span></span><span>eggs</span></div>
<div style='margin-left:.75in;text-indent:-.25in'><span style='mso-special-format:"numbullet3,1"'>1.</span><span>5 white ones</span></div>`,
    ['- eggs', '  1. 5 white ones'],
  ],
  [
    'a chat, whose lines are those of its source',
    `<div style="white-space: break-spaces;">Tea\nat  five</div><div style="white-space-collapse: preserve;">Bun\ntoo</div>`,
    ['Tea/at  five', 'Bun/too'],
  ],
  [
    'Japanese signs with how they are read above them',
    '<p><ruby>漢<rp>（</rp><rt>かん</rt><rp>）</rp></ruby><ruby>字<rt>じ</rt></ruby>です</p>',
    ['漢(かん)字(じ)です'],
  ],
  [
    'a code editor with a dark window, and a line alone',
    [
      '<div><span style="color: #dcdcaa;">f</span>() {</div><br><div>  a()</div><div>}</div>',
      '<div>  <span style="color: #dcdcaa;">f</span>()</div>',
    ]
      .map(
        (lines) =>
          `<div style="color: #ccc;background-color: #1f1f1f;font-family: Menlo, 'Courier New', monospace;white-space: pre;">${lines}</div>`,
      )
      .join(''),
    ['```f() {//  a()/}', '  f()'],
  ],
  [
    'an encyclopedia, with a formula and a flag in the sentence and a picture beside it',
    `<figure><a href="https://e.example/File"><img src="https://e.example/leaf.jpg" width="250" height="167" alt="A leaf"></a><figcaption>A leaf</figcaption></figure><p>In <span><img alt="" src="https://e.example/flag.png" width="23" height="15">&nbsp;</span>Japan <span><span style="display: none;"><math><mi>x</mi></math></span><img src="https://e.example/x.svg" style="vertical-align: -0.3ex; width:1.33ex; height:1.676ex;" alt="x"></span> cups.</p>`,
    ['(https://e.example/le)', 'A leaf', 'In \u00a0Japan x cups.'],
  ],
  [
    "a shop's mail, laid out in tables within tables",
    `<body><center>${mailTable}<tr><td align=center>${mailTable}
<tr><td><img src="https://shop.example/logo.png" alt="Shop" width="120" height="40"></td></tr>
<tr><td height=20>&nbsp;</td></tr>
<tr><td>Hello Ann,${mailTable}<tr><td>your tea is on its way.</td></tr></table></td></tr>
<tr><td>${mailTable}
<tr><td>Item</td><td width=10>&nbsp;</td><td>Price</td></tr>
<tr><td>${mailTable}<tr><td>Green tea</td></tr><tr><td>100 g</td></tr></table></td><td>&nbsp;</td><td>5.00</td></tr>
<tr><td>Sum</td><td>&nbsp;</td><td>5.00</td></tr></table></td></tr>
<tr><td>${mailTable}<tr><td><b>To pay</b></td><td>&nbsp;</td><td>5.00</td></tr></table></td></tr>
<tr><td>${mailTable}<tr><td bgcolor="#00f"><a href="https://shop.example/o/1">Your order</a></td></tr></table><img src="https://shop.example/seen" width="1" height="1" alt=""></td></tr>
</table></td></tr></table></center></body>`,
    [
      '(https://shop.example)',
      '',
      'Hello Ann,',
      'your tea is on its way.',
      'Item|Price',
      'Green tea/100 g|5.00',
      'Sum|5.00',
      'To pay\t5.00',
      'Your order',
    ],
  ],
])('%s: every word once, in its order, values under their headings', (_, html, expected) => {
  // Compares the whole list, so an extra empty line, a word said twice or two swapped blocks fail
  // as surely as a missing word. The name of the case serves only the title, hence the underscore.
  expect(shownBelow(htmlToDocument(html).root)).toEqual(expected);
});

// Guards against reading the words of an inner table once for itself and again for each table
// around it. If each of the 50 levels gave all the text inside it, there would be 50 + 49 + … + 1
// = 1,275 words instead of 50.
test('tables in each other say each word once', () => {
  // Rows and cells are left open on purpose here; the parser closes them when the end of their
  // table comes. Each cell thus holds one word and, but for the innermost, the next table.
  const html = `${'<table><tr><td>Price'.repeat(50)}${'</table>'.repeat(50)}`;
  // Fifty separate lines without a bar or slash: the tables are taken as layout and dissolve into
  // blocks of the outermost level. Had one of them stayed a table, its row would join the inner
  // words into a single line.
  expect(shownBelow(htmlToDocument(html).root)).toEqual(Array(50).fill('Price'));
});

// Past a certain size a table is given up, but its contents must not be. The rows then come as
// plain lines, in their order, with none cut off at the end.
test('of a sheet that is too large for a table each row is a line', () => {
  // 30 cells in 700 rows make 21,000 cells and about 21,700 elements. That is well below the
  // 100,000 at which the parser stops, so what this test sees is the limit for tables and not a
  // page that was cut short.
  const row = `<tr>${'<td>a</td>'.repeat(30)}</tr>`;
  const lines = shownBelow(htmlToDocument(`<table>${row.repeat(700)}</table>`).root);
  // Tabs between the cells, not bars, show that these are lines of text: a table would have come
  // out of the helper with "|". Each line has 30 letters and 29 tabs.
  expect(lines).toEqual(Array(700).fill(Array(30).fill('a').join('\t')));
});

// Spans come from outside and can claim far more room than the page has cells. Filling in the
// places they ask for would use up time and memory long before a result, so this test also fails
// by not coming to an end.
test('merged cells that say they reach over billions take no more than a table has', () => {
  // Taken at its word, the first cell covers a billion columns in a billion rows, so the second
  // would begin behind the billionth column, and the later rows would lie wholly under the first.
  // The parser hands both numbers on as mere strings, without a bound, so the reader has to set
  // one.
  const row = '<tr><td colspan=1000000000 rowspan=1000000000>a</td><td>b</td></tr>';
  const shownRows = shownBelow(htmlToDocument(`<table>${row.repeat(3)}</table>`).root);
  // Three rows of two cells have six letters, and each must appear once. Empty places, bars and
  // the commas of the join don't count, so the test leaves open how wide the table becomes and
  // where the letters stand. Without a single letter the match is null, which fails too.
  expect(shownRows.join().match(/[ab]/g)).toHaveLength(6);
});
