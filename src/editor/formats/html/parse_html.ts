import { type DefaultTreeAdapterTypes, defaultTreeAdapter, parse } from 'parse5';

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
