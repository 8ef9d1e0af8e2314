/*
 * Turns editor blocks into a tree of HTML nodes, and such a tree into text. For each block,
 * blocksToHtml finds the direction and lets blockToHtml build the elements, then joinLists unites
 * neighbouring lists. Children and the blocks in table cells go through blocksToHtml again, with
 * the direction of what holds them. Strings in the tree are plain text until htmlText escapes
 * them, so escaping earlier would show.
 */
import { attributeOf } from '~/editor/core/attributes.ts';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import { element, furtherIn, type HtmlElement, type HtmlNode } from '~/editor/core/html_node.ts';
import { detectTextDirection } from '~/editor/core/letter_direction.ts';
import type { Node } from '~/editor/core/node.ts';
import { staysInCell, styleOfCell } from '~/platform/copied_cell.ts';
import { blocksIn, formsOf, rowsOf, type WrittenRows } from '../written_forms.ts';
import { deltaToHtml } from './write_html_text.ts';

/** Holds the id of what a table or picture shows from elsewhere. */
export const shownAttribute = 'data-shows';

const shownKey = 'shows';

/** Keeps the id of a picture with a copy that holds the picture itself. */
export function setShown(copy: Node, shown: string): void {
  // The object is replaced rather than changed, so a node that shares the old one doesn't get the
  // id.
  copy.extraInfo = { ...copy.extraInfo, [shownKey]: shown };
}

/** The blocks as elements, for programs that take formatted text. They run to the right, unless the text `around` doesn't. */
export const blocksToHtml = (nodes: readonly Node[], types: BlockTypes, around = 'ltr'): HtmlNode[] =>
  joinLists(
    nodes.flatMap((node) => {
      // A block without letters follows its surroundings, and needs no direction of its own.
      const direction = directionOf(node, types) ?? around;
      const [first, ...others] = blockToHtml(node, types, direction);
      // A block with neither text nor children can make no element at all, and then leaves no
      // trace.
      if (first === undefined) return [];
      return [direction === around ? first : runningTo(direction, first), ...others];
    }),
  );

const runningTo = (dir: string, node: HtmlNode): HtmlNode =>
  typeof node === 'string' ? node : { ...node, attributes: { ...node.attributes, dir } };

/** Other programs don't look at the letters. Null where there are none. */
function directionOf(node: Node, types: BlockTypes): string | null {
  // A direction that was set wins over the letters; any other value is ignored.
  const wanted = attributeOf(node.attributes, 'textDirection');
  if (wanted === 'ltr' || wanted === 'rtl') return wanted;
  if (types.named(node.type)?.isMultiline) return 'ltr';
  // For a table the words of its first row decide, and they turn the whole table.
  const [names] = rowsOf(node, types) ?? [];
  const words = names ? names.flatMap(blocksIn) : [node];
  return detectTextDirection(words.map(({ delta }) => delta?.toPlainText()).join(' '));
}

function blockToHtml(node: Node, types: BlockTypes, direction: string): HtmlNode[] {
  const rows = rowsOf(node, types);
  if (rows) return [tableToHtml(rows, types, direction, types.named(node.type)?.shows?.(node))];
  const text = node.delta ? deltaToHtml(types.inWords(node.delta)) : [];
  const beneath = blocksToHtml(node.children, types, direction);
  const { toHtml } = formsOf(types, node);
  if (toHtml) {
    const [first, ...others] = toHtml(text, beneath, node);
    const shown = node.extraInfo?.[shownKey];
    // Only an element can carry the id, so a form that begins with a text, or is empty, goes out
    // without it.
    if (typeof shown !== 'string' || typeof first !== 'object')
      return first === undefined ? [] : [first, ...others];
    return [{ ...first, attributes: { ...first.attributes, [shownAttribute]: shown } }, ...others];
  }
  // Without text of its own, a block is replaced by its children.
  if (!node.delta) return beneath;
  // An empty paragraph would collapse in a browser; a line break keeps its height.
  if (text.length === 0 && beneath.length === 0) return [element('br')];
  // No other block can stand in a "p".
  return [element(beneath.length > 0 ? 'div' : 'p', [...text, ...furtherIn(beneath)])];
}

/** The first row names the columns. Other programs draw no lines by themselves. */
function tableToHtml(
  [head = [], ...rows]: WrittenRows,
  types: BlockTypes,
  direction: string,
  shows?: string,
): HtmlElement {
  const line = (cells: WrittenRows[number], tag: 'th' | 'td') =>
    element(
      'tr',
      cells.map((cell) => {
        const blocks = blocksIn(cell);
        const style = styleOfCell(blocks.map(({ delta }) => delta?.toPlainText()).join('\n'));
        return element(tag, blocksToHtml(blocks, types, direction).map(inOneCell), { style });
      }),
    );
  // For a table that shows nothing from elsewhere, shows is undefined, and elementText leaves that
  // attribute out.
  const lines = { border: '1', cellpadding: '6', style: 'border-collapse: collapse' };
  return element(
    'table',
    [
      element('thead', [line(head, 'th')]),
      element(
        'tbody',
        rows.map((cells) => line(cells, 'td')),
      ),
    ],
    { ...lines, [shownAttribute]: shows },
  );
}

/**
 * Takes turns with breakInCell down the tree, so breaks deep inside a block's element are reached
 * too.
 */
const inOneCell = (node: HtmlNode): HtmlNode =>
  typeof node === 'string' ? node : { ...node, content: node.content.map(breakInCell) };

const breakInCell = (node: HtmlNode): HtmlNode =>
  typeof node === 'object' && node.tag === 'br' ? element('br', [], { style: staysInCell }) : inOneCell(node);

/** Each item comes as a list of its own. Side by side they are one list, or each would be number 1. */
function joinLists(nodes: readonly HtmlNode[]): HtmlNode[] {
  const joined: HtmlNode[] = [];
  for (let from = 0, to = 0; from < nodes.length; from = to) {
    // goesOn also tests this node against itself. A list therefore moves "to" on by at least one;
    // for anything else "lists" stays empty, and the else branch has to move it, or the loop would
    // not end.
    const first = nodes[from]!;
    const goesOn = (node: HtmlNode | undefined): node is HtmlElement =>
      typeof first === 'object' &&
      /^[ou]l$/.test(first.tag) &&
      typeof node === 'object' &&
      node.tag === first.tag;
    while (goesOn(nodes[to])) to++;
    const lists = nodes.slice(from, to).filter(goesOn);
    // The joined list keeps the attributes of the first, so items from a list with another
    // direction must carry theirs: after a list without dir, those of one with "rtl" each get it.
    const dir = lists[0]?.attributes.dir;
    const itemsOf = (list: HtmlElement) =>
      list.attributes.dir === dir
        ? list.content
        : list.content.map((item) => runningTo(list.attributes.dir ?? 'ltr', item));
    if (lists.length > 0) joined.push({ ...lists[0]!, content: lists.flatMap(itemsOf) });
    else joined.push(nodes[to++]!);
  }
  return joined;
}

/** Here alone texts and attributes meet markup. */
export function htmlText(nodes: readonly HtmlNode[]): string {
  return nodes.map((node) => (typeof node === 'string' ? escaped(node) : elementText(node))).join('');
}

function elementText({ tag, attributes, content }: HtmlElement): string {
  // Undefined leaves an attribute out, while an empty string is still written. Only values are
  // escaped, not names.
  const written = Object.entries(attributes)
    .map(([name, value]) => (value === undefined ? '' : ` ${name}="${escaped(value)}"`))
    .join('');
  return `<${tag}${written}>${withoutEnd.has(tag) ? '' : `${htmlText(content)}</${tag}>`}`;
}

/**
 * HTML gives these no end tag, and browsers would read one for br as a second break. Content they
 * hold isn't written.
 */
const withoutEnd = new Set(['br', 'hr', 'img', 'input']);

const entities: { readonly [sign: string]: string } = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
};

/**
 * One pass over the text matters: replacing sign after sign could escape the "&" of an entity just
 * made. The quote is included because elementText puts values between double quotes.
 */
const escaped = (text: string): string => text.replace(/[&<>"]/g, (sign) => entities[sign]!);
