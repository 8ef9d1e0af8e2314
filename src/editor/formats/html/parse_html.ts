import { type DefaultTreeAdapterTypes, defaultTreeAdapter, parse } from 'parse5';

export type Element = DefaultTreeAdapterTypes.Element;
export type TextNode = DefaultTreeAdapterTypes.TextNode & {
  /** Whether the line ends behind this text, though only the page's styles say so. */
  endsLine?: boolean;
};
export type HtmlChild = DefaultTreeAdapterTypes.ChildNode;

export type HtmlPage = {
  readonly root: DefaultTreeAdapterTypes.Document;
  /** False when the page has more than anybody waits for. Its beginning has been read then. */
  readonly isWhole: boolean;
};

/**
 * A parser puts each element that was left open into every paragraph after it, so a few kilobytes can ask for
 * millions.
 */
export const mostElements = 100_000;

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

export const isText = (node: DefaultTreeAdapterTypes.Node): node is TextNode => node.nodeName === '#text';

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

/**
 * Returns a function that finds the nearest wanted element around an element or text, which may be the element itself.
 * It has to be called for all of them in the order of the page.
 */
export function nearest(isWanted: (element: Element) => boolean) {
  const found = new Map<unknown, Element | undefined>();
  return (node: HtmlChild): Element | undefined => {
    const around = isElement(node) && isWanted(node) ? node : found.get(node.parentNode);
    if (isElement(node)) found.set(node, around);
    return around;
  };
}

/** All text in an element, as it stands in the source. */
export function textIn(element: Element): string {
  let text = '';
  for (const node of nodesWithin(element, isUnread)) {
    if (isText(node)) text += node.value;
    else if (node.nodeName === 'br') text += '\n';
  }
  return text;
}

/** The text of code, whose lines may be elements of their own. */
export function codeIn(element: Element): string {
  const isLine = ({ tagName }: Element) =>
    tagName === 'li' || (inOwnLine.has(tagName) && !/^t[dh]$/.test(tagName));
  const lineOf = nearest(isLine);
  let text = '';
  let last: Element | undefined;
  let begins = false;
  for (const node of nodesWithin(element, isUnread)) {
    const line = lineOf(node);
    begins ||= line === node || line !== last;
    const signs = isText(node) ? node.value : node.nodeName === 'br' ? '\n' : '';
    if (!signs) continue;
    if (begins && text && !text.endsWith('\n')) text += '\n';
    text += signs;
    last = line;
    begins = isText(node) && node.endsLine === true;
  }
  return text;
}

const tags = (names: string): ReadonlySet<string> => new Set(names.split(' '));

/** What is no text of the page. */
export const unread = tags(
  'audio canvas comment head iframe noscript object rp script select style svg template textarea title video',
);

export const isUnread = ({ tagName }: Element): boolean => unread.has(tagName);

/** Elements that stand in lines of their own. All others are part of the line. */
export const inOwnLine = tags(
  'address article aside body center dd details dialog div dl dt fieldset figcaption figure footer form header ' +
    'main nav p section summary td th tr',
);
