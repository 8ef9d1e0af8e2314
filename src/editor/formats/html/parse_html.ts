import { type DefaultTreeAdapterTypes, defaultTreeAdapter, parse } from 'parse5';

export type Element = DefaultTreeAdapterTypes.Element;
type HtmlChild = DefaultTreeAdapterTypes.ChildNode;

export type HtmlPage = {
  readonly root: DefaultTreeAdapterTypes.Document;
  /** False when the page has more than anybody waits for. Its beginning has been read then. */
  readonly isWhole: boolean;
};

/**
 * A parser puts each element that was left open into every paragraph after it, so a few kilobytes can ask for
 * millions.
 */
const mostElements = 100_000;

/** Reads HTML from outside. Nothing in it runs or is loaded, and none takes longer than a large page. */
export function parseHtml(html: string): HtmlPage {
  let root = defaultTreeAdapter.createDocument();
  let elements = 0;
  const treeAdapter: typeof defaultTreeAdapter = {
    ...defaultTreeAdapter,
    createDocument: () => {
      root = defaultTreeAdapter.createDocument();
      return root;
    },
    createElement: (...parts) => {
      if (++elements > mostElements) throw new TooManyElements();
      return defaultTreeAdapter.createElement(...parts);
    },
  };
  try {
    parse(html, { treeAdapter });
    return { root, isWhole: true };
  } catch (error) {
    if (error instanceof TooManyElements) return { root, isWhole: false };
    throw error;
  }
}

class TooManyElements extends Error {}

export const isElement = (node: DefaultTreeAdapterTypes.Node): node is Element => 'tagName' in node;

export const bodyOf = ({ root }: HtmlPage): Element | undefined =>
  root.childNodes
    .find(isElement)
    ?.childNodes.filter(isElement)
    .find(({ tagName }) => tagName === 'body');

/** All that stands in a node, in the order of the page, however deep. What is `passedOver` stays out, whole. */
export function* nodesWithin(
  node: HtmlPage['root'] | Element,
  passedOver?: (element: Element) => boolean,
): Generator<HtmlChild> {
  const waiting = [...node.childNodes].reverse();
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    if (isElement(next) && passedOver?.(next)) continue;
    yield next;
    const inner = 'childNodes' in next ? next.childNodes : [];
    for (let at = inner.length - 1; at >= 0; at--) waiting.push(inner[at]!);
  }
}

/** All text in an element, as it stands in the source. */
export function textIn(element: Element): string {
  let text = '';
  for (const node of nodesWithin(element, ({ tagName }) => unread.has(tagName))) {
    if (node.nodeName === '#text') text += (node as DefaultTreeAdapterTypes.TextNode).value;
    else if (node.nodeName === 'br') text += '\n';
  }
  return text;
}

/** What is no text of the page. */
export const unread: ReadonlySet<string> = new Set(
  'audio canvas head iframe noscript object script select style svg template textarea title video'.split(' '),
);
