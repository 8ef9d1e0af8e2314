/** Where a page is scrolled to. */
export interface Beginning {
  readonly scrolled: number;
  /** The same sideways, where it scrolls that way. */
  readonly aside?: number;
  /** The `data-id` of the row or block that stands at the top, if those have one. */
  readonly id?: string;
  /** So many pixels of it lie above. */
  readonly hidden?: number;
}

const scrolls = (overflow: string) => /auto|scroll/.test(overflow);

const scrollsDown = (element: HTMLElement) =>
  element.scrollHeight > element.clientHeight && scrolls(getComputedStyle(element).overflowY);

const scrollsAside = (element: HTMLElement) =>
  element.scrollWidth > element.clientWidth && scrolls(getComputedStyle(element).overflowX);

function findWide(page: HTMLElement, isSought: (element: HTMLElement) => boolean): HTMLElement | undefined {
  const elements = document.createTreeWalker(page, NodeFilter.SHOW_ELEMENT);
  while (elements.nextNode()) {
    const element = elements.currentNode as HTMLElement;
    if (element.clientWidth > page.clientWidth * 0.8 && isSought(element)) return element;
  }
  return undefined;
}

/** What scrolls the page as a whole, not one of several columns. */
export const scrollerOf = (page: HTMLElement): HTMLElement | undefined => findWide(page, scrollsDown);

/** The same, or what scrolls all of it sideways, as a board does, and not one line of it. */
const mainScrollerOf = (page: HTMLElement): HTMLElement | undefined =>
  findWide(
    page,
    (element) =>
      scrollsDown(element) || (element.clientHeight > page.clientHeight / 2 && scrollsAside(element)),
  );

/** Where the rows begin: a table's header may lie above them. */
const topOf = (scroller: HTMLElement): number =>
  scroller.getBoundingClientRect().top +
  (Number.parseFloat(getComputedStyle(scroller).scrollPaddingTop) || 0);

/** The outermost item at this height, such as a block with all blocks in it. */
function itemAt(scroller: HTMLElement, y: number): HTMLElement | undefined {
  const { left, width } = scroller.getBoundingClientRect();
  let item: HTMLElement | undefined;
  for (
    let at = document.elementsFromPoint(left + width / 2, y).find((each) => scroller.contains(each));
    at && at !== scroller;
    at = at.parentElement!
  ) {
    if (at instanceof HTMLElement && at.dataset.id) item = at;
  }
  return item;
}

/**
 * Calls `tell` each time that the page was scrolled; with undefined when it is at its start. A page that scrolls
 * sideways always tells its place, as it may open elsewhere than at its start. Returns a function that ends this.
 */
export function followBeginning(
  page: HTMLElement,
  tell: (beginning: Beginning | undefined) => void,
): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const look = () => {
    clearTimeout(timer);
    timer = undefined;
    const scroller = mainScrollerOf(page);
    if (!scroller) return;
    const top = topOf(scroller);
    const item = itemAt(scroller, top + 1);
    const scrolled = Math.round(scroller.scrollTop);
    const hidden = item && {
      id: item.dataset.id!,
      hidden: Math.round(top - item.getBoundingClientRect().top),
    };
    const aside = scrollsAside(scroller) && { aside: Math.round(scroller.scrollLeft) };
    tell(scrolled > 0 || aside ? { scrolled, ...aside, ...(scrolled > 0 && hidden) } : undefined);
  };
  const scrolled = () => {
    clearTimeout(timer);
    timer = setTimeout(look, rest);
  };
  // In the background, a phone may throw the page away.
  const left = () => timer !== undefined && look();
  page.addEventListener('scroll', scrolled, { capture: true, passive: true });
  document.addEventListener('visibilitychange', left);
  return () => {
    clearTimeout(timer);
    page.removeEventListener('scroll', scrolled, { capture: true });
    document.removeEventListener('visibilitychange', left);
  };
}

/** A scroll has ended after this pause, in milliseconds. Some browsers limit the changes of the history a minute. */
const rest = 500;
/** By then the page has its contents, or gets none. */
const longestOpening = 10_000;

/**
 * Lets a page begin where it was left: as soon as its contents are there, and as long as they still come, unless somebody
 * has touched it. Returns what ends that.
 */
export function beginAt(page: HTMLElement, { scrolled, aside, id, hidden = 0 }: Beginning): () => void {
  const end = new AbortController();
  const stop = () => end.abort();
  const changes = new MutationObserver(() => go());
  const sizes = new ResizeObserver(() => go());
  let watched: Element | null = null;
  const go = () => {
    const scroller = mainScrollerOf(page);
    if (!scroller) return;
    if (aside !== undefined) scroller.scrollLeft = aside;
    const content = scroller.firstElementChild;
    if (content && content !== watched) sizes.observe(content);
    watched = content;
    const item = id && scroller.querySelector(`[data-id="${CSS.escape(id)}"]`);
    if (item) scroller.scrollTop += item.getBoundingClientRect().top + hidden - topOf(scroller);
    else if (scroller.scrollHeight - scroller.clientHeight >= scrolled) scroller.scrollTop = scrolled;
  };
  const timer = setTimeout(stop, longestOpening);
  end.signal.addEventListener('abort', () => {
    clearTimeout(timer);
    changes.disconnect();
    sizes.disconnect();
  });
  changes.observe(page, { childList: true, subtree: true });
  for (const touch of ['pointerdown', 'wheel', 'keydown']) {
    window.addEventListener(touch, stop, { capture: true, passive: true, signal: end.signal });
  }
  go();
  return stop;
}
