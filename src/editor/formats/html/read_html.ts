import type { DefaultTreeAdapterTypes } from 'parse5';
import { attributeOf } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import { Document } from '~/editor/core/document.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { readItem as readSign } from '../list_signs.ts';
import { inLines } from '../table_cells.ts';
import { attributeIn, headingLevel, type Looks, looksWithin, plainLooks, stylesOf } from './element_looks.ts';
import { partFootnotes } from './footnotes.ts';
import { isFormula, texIn } from './formula.ts';
import { countItems, partByNumbers } from './list_numbers.ts';
import { markLists } from './mailed_lists.ts';
import { isOfMail } from './mere_text.ts';
import {
  bodyOf,
  codeIn,
  type Element,
  type HtmlPage,
  inOwnLine,
  isElement,
  isText,
  isUnread,
  nodesWithin,
  parseHtml,
  type TextNode,
  textIn,
} from './parse_html.ts';
import { partLines } from './part_lines.ts';
import { keepRaisedDigits } from './raised_digits.ts';
import { writeSymbols } from './symbol_fonts.ts';
import { tableBlocks } from './table_blocks.ts';
import { tableRows } from './table_rows.ts';
import { TextLine } from './text_line.ts';
import { nestByLevels, toldLevel } from './told_levels.ts';
import { hasWords, isNumeral, signOf, WrittenList } from './written_list.ts';

/** Reads HTML from anywhere as blocks. Nothing in it runs, is loaded or is shown as markup. */
export const htmlToDocument = (html: string): Document =>
  new Document(new Node({ type: 'page', children: blocksIn(parseHtml(html)) }));

/** `text` is the plain text beside the HTML. It tells which words have their own lines, and the blanks at the edges. */
export function blocksIn(page: HtmlPage, text = ''): Node[] {
  const body = bodyOf(page);
  if (!body) return [];
  markLists(body);
  partLines(body, text);
  partFootnotes(body);
  keepRaisedDigits(body);
  writeSymbols(body);
  const blocks = inOrder(readBlocks(body, plainLooks, 0));
  return blocks.length === 1 && isPartOfLine(body) ? [withEdgesOf(text, blocks[0]!)] : blocks;
}

const inOrder = (blocks: readonly Node[]): Node[] => partByNumbers(nestByLevels(blocks));

/** Whether all that was copied is a part of one line. */
const isPartOfLine = (body: Element): boolean =>
  [...nodesWithin(body)].every((node) => !isElement(node) || !(isBlock(node) || node.tagName === 'br'));

export const isBlock = (element: Element): boolean =>
  inOwnLine.has(element.tagName) || headingLevel(element) !== null || Object.hasOwn(readers, element.tagName);

/** The block with the blanks around its words that the text has. */
function withEdgesOf(text: string, block: Node): Node {
  const words = block.delta?.toPlainText();
  if (!words?.trim() || !text.trim() || text.includes('\n')) return block;
  const [before, after] = [/^\s*/, /\s*$/].map((edge) => edge.exec(text)![0]);
  const inner = block.delta!.slice(words.length - words.trimStart().length, words.trimEnd().length);
  return block.copyWith({
    attributes: {
      ...block.attributes,
      delta: new Delta().insert(before!).addAll(inner).insert(after!).toJson(),
    },
  });
}

/** What lies deeper is read as mere text: no page that somebody wrote is so deep. */
const deepest = 200;

/** The blocks in an element. Loose text between others makes paragraphs. */
function readBlocks(parent: Element, looks: Looks, depth: number): Node[] {
  const blocks: Node[] = [];
  let line = new TextLine();
  const list = new WrittenList();
  /** The task that an element begins with: the blocks behind it in there stand beneath it. */
  let task: Node | null = null;

  const endLine = () => {
    const made = line.end();
    blocks.push(...made);
    if (made.length > 0) {
      const isFirst = blocks.length === 1 && parent.tagName === 'div';
      task = isFirst && made[0]!.type === 'todo_list' ? made[0]! : null;
    }
    line = new TextLine();
  };
  const addBlocks = (nodes: readonly Node[]) => {
    endLine();
    for (const node of nodes) {
      if (task) task.insert(node);
      else if (!list.join(blocks, node)) blocks.push(node);
    }
  };
  const readAll = (element: Element, around: Looks, level: number) => {
    for (const child of element.childNodes) {
      if (isText(child)) {
        line.add(line.hasWords && isBrowsersBlank(child) ? ' ' : child.value, around);
        if (child.endsLine) endLine();
      } else if (isElement(child)) read(child, around, level + 1);
    }
  };
  const read = (element: Element, around: Looks, level: number) => {
    const { tagName } = element;
    const inner = looksWithin(element, around);
    if (isUnread(element) || inner.isHidden || (inner.isListSign && inner.listLevel)) return;
    if (inner.isListSign) line.add(`${textIn(element).trim()} `, inner);
    else if (level > deepest) line.add(textIn(element), inner);
    else if (isFormula(element)) line.addFormula(texIn(element), inner);
    else if (tagName === 'br') line.addBreak();
    else if (tagName === 'rt') {
      // How the signs before it are read, which stands above them.
      line.add('(', inner);
      readAll(element, inner, level);
      line.add(')', inner);
    } else if (tagName === 'img') {
      // The box of a task, which its item tells.
      if (attributeIn(element, 'aria-roledescription') !== 'checkbox') line.addImage(element, inner);
    } else if (tagName === 'input') {
      if (attributeIn(element, 'type')?.toLowerCase() === 'checkbox') {
        line.isChecked = attributeIn(element, 'checked') !== undefined;
      }
    } else if (attributeIn(element, 'data-task-state')) {
      addBlocks([readItem(element, 'todo_list', inner, level)]);
    } else if (headingLevel(element)) addBlocks(readHeading(element, inner, level));
    else if (isOfCodeEditor(element)) addBlocks(readCode(element));
    else if (Object.hasOwn(readers, tagName)) addBlocks(readers[tagName]!(element, inner, level));
    else if (inOwnLine.has(tagName) && inner.listLevel && !around.listLevel) {
      const sign = signOf(element);
      if (hasWords(sign)) return addBlocks(readBlocks(element, { ...inner, listLevel: undefined }, level));
      endLine();
      const type = isNumeral(sign) ? 'numbered_list' : 'bulleted_list';
      list.add(blocks, readItem(element, type, inner, level), { level: inner.listLevel, sign });
    } else if (inOwnLine.has(tagName)) addBlocks(readBlocks(element, inner, level));
    else readAll(element, inner, level);
  };

  readAll(parent, looks, depth);
  endLine();
  return blocks;
}

/** Between two elements that they copy, browsers put a blank that can't break, in an element of its own. */
const isBrowsersBlank = ({ value, parentNode }: TextNode): boolean =>
  value === '\u00a0' && parentNode?.nodeName === 'span' && parentNode.childNodes.length === 1;

/** Its colours are for its own ground: pale ones of a dark window couldn't be read here. */
function isOfCodeEditor(element: Element): boolean {
  const style = stylesOf(element);
  const isMonospaced = /monospace/.test(style.get('font-family') ?? '');
  return element.tagName === 'div' && isMonospaced && style.get('white-space') === 'pre';
}

/** A line alone may belong into a sentence. */
function readCode(element: Element): Node[] {
  const text = codeIn(element);
  return [
    text.includes('\n')
      ? new Node({ type: 'code', attributes: { delta: new Delta().insert(text).toJson() } })
      : paragraphNode({ text }),
  ];
}

type BlockReader = (element: Element, looks: Looks, depth: number) => Node[];

/** What makes blocks of its own. */
const readers: { readonly [tag: string]: BlockReader } = {
  ul: (element, looks, depth) => readList(element, 'bulleted_list', looks, depth),
  ol: (element, looks, depth) => readList(element, 'numbered_list', looks, depth),
  li: (element, looks, depth) => [readItem(element, 'bulleted_list', looks, depth)],
  blockquote: (element, looks, depth) =>
    readBlocks(element, looks, depth).map((node) =>
      isPlain(node) ? node.copyWith({ type: 'quote' }) : node,
    ),
  hr: () => [new Node({ type: 'divider' })],
  pre: (element, looks, depth) => {
    if (isOfMail(element)) return readBlocks(element, looks, depth);
    const code = codeIn(element).replace(/\n$/, '');
    const languages = [element, ...element.childNodes.filter(isElement)].map(
      (within) => /(?:^|\s)language-(\S+)/.exec(attributeIn(within, 'class') ?? '')?.[1],
    );
    const language = languages.find(Boolean);
    const delta = new Delta().insert(code).toJson();
    return [new Node({ type: 'code', attributes: { delta, ...(language && { language }) } })];
  },
  table: readTable,
};

/** Its number is no item's, but a part of its words. */
function readHeading(element: Element, looks: Looks, depth: number): Node[] {
  const level = headingLevel(element);
  return readBlocks(element, { ...looks, listLevel: undefined }, depth).map((node) =>
    isPlain(node) ? node.copyWith({ type: 'heading', attributes: { ...node.attributes, level } }) : node,
  );
}

const isPlain = (node: Node): boolean => node.type === 'paragraph' && !node.childAt(0);

function readList(list: Element, type: string, looks: Looks, depth: number): Node[] {
  const items: Node[] = [];
  const numberOf = countItems(list);
  for (const child of list.childNodes.filter(isElement)) {
    const inner = looksWithin(child, looks);
    if (isUnread(child) || inner.isHidden) continue;
    const last = items.at(-1);
    if (isList(child)) {
      const within = readers[child.tagName]!(child, inner, depth + 1);
      // Many programs put the inner list beside the item that it belongs to. Copied without it, it stands alone.
      if (last) for (const node of within) last.insert(node);
      else items.push(...within);
    } else if (isMereFrame(child)) {
      items.push(...readBlocks(child, inner, depth + 1));
    } else {
      const item = readItem(child, type, inner, depth + 1);
      const number = numberOf(child);
      if (item.type === 'numbered_list') item.updateAttributes({ number });
      item.updateAttributes({ listLevel: toldLevel(child) ?? inner.listLevel ?? null });
      items.push(item);
    }
  }
  return items;
}

const isList = ({ tagName }: Element): boolean => tagName === 'ul' || tagName === 'ol';

/** An item without a sign and without words of its own: some programs copy inner items in it. */
function isMereFrame(item: Element): boolean {
  const style = stylesOf(item);
  const sign = style.get('list-style-type') ?? style.get('list-style') ?? '';
  const within = item.childNodes.filter((node) => isElement(node) || !isBlankText(node));
  return (
    sign.startsWith('none') && within.length > 0 && within.every((node) => isElement(node) && isList(node))
  );
}

const isBlankText = (node: DefaultTreeAdapterTypes.ChildNode): boolean => !isText(node) || !node.value.trim();

/** The first line is the item's own; all else stands beneath it. */
function readItem(item: Element, type: string, looks: Looks, depth: number): Node {
  const [first, ...rest] =
    depth < deepest ? readBlocks(item, looks, depth) : [paragraphNode({ text: textIn(item) })];
  if (first?.type === 'todo_list') {
    // Its box often stands in a line of its own.
    const text = first.delta?.length === 0 && rest[0] && isPlain(rest[0]) ? rest.shift() : null;
    if (text) first.updateAttributes({ delta: attributeOf(text.attributes, 'delta') });
    for (const node of rest) first.insert(node);
    return first;
  }
  const own = first && isPlain(first) ? first : null;
  const state = attributeIn(item, 'data-task-state');
  // Notes in Markdown write the box: "[x] tea".
  const sign = own && readSign(own.delta!.toPlainText());
  const box = sign?.kind === 'task' ? sign : null;
  const isTask = box !== null || state !== undefined || attributeIn(item, 'role') === 'checkbox';
  const isDone = box?.isDone || state === 'DONE' || attributeIn(item, 'aria-checked') === 'true';
  return new Node({
    type: isTask ? 'todo_list' : type,
    attributes: {
      delta: own ? own.delta!.slice(box?.signs.length ?? 0).toJson() : [],
      ...(isTask && { checked: isDone }),
    },
    children: own || !first ? rest : [first, ...rest],
  });
}

export const tableIn = (element: Element): Node[] => inOrder(readTable(element, plainLooks, 0));

/** What an element says, line by line. Of a list it has the words alone. */
export const wordsIn = (element: Element, looks = plainLooks): string =>
  inLines(readBlocks(element, looks, 0)).delta!.toPlainText();

/** What stands above a table, as its name. */
export const captionsOf = (table: Element, looks: Looks): Element[] =>
  table.childNodes
    .filter(isElement)
    .filter((part) => part.tagName === 'caption' && !looksWithin(part, looks).isHidden);

function readTable(table: Element, looks: Looks, depth: number): Node[] {
  const read = (element: Element, around: Looks) => readBlocks(element, around, depth + 1);
  const rows = tableRows(table, looks).map((cells) =>
    cells.map((cell) => (cell ? read(cell.element, cell.looks) : [])),
  );
  return [
    ...captionsOf(table, looks).flatMap((caption) => read(caption, looks)),
    ...tableBlocks(table, rows),
  ];
}
