import { flushSync } from 'react-dom';
import type { Node as Block } from '~/editor/core/node.ts';

/**
 * Which sections of a long page or table are drawn already, and where they are. What comes near the screen is drawn
 * at once; the rest follows piece by piece whenever the page has nothing else to do, so that a screen
 * reader and the browser's search find all of it. Near the screen all is laid out, too: the browser would go by the
 * height that a section had before, or by a guess, and might pass over what stands on the screen.
 */
export class PageDrawing {
  readonly #chapters = new Set<HTMLElement>();
  readonly #blocks = new Map<HTMLElement, readonly Block[]>();
  readonly #waiting = new Map<Element, () => void>();
  #observer: IntersectionObserver | null = null;
  #scroller: HTMLElement | null = null;
  #cancelRest: (() => void) | null = null;

  /** Returns, as the two below, a function that removes it again. */
  addChapter(place: HTMLElement): () => void {
    this.#chapters.add(place);
    return () => this.#chapters.delete(place);
  }

  addSection(place: HTMLElement, blocks: readonly Block[]): () => void {
    this.#blocks.set(place, blocks);
    return () => this.#blocks.delete(place);
  }

  /** Each chapter and section is watched, whether it comes near the screen. */
  watch(place: HTMLElement): () => void {
    this.#scroller ??= scrollingParent(place);
    this.#observer ??= new IntersectionObserver((entries) => this.#look(entries), {
      root: this.#scroller,
      rootMargin: '100% 0px',
    });
    // What is new may stand on the screen.
    layOut(place, true);
    watched.add(place);
    this.#observer.observe(place);
    return () => this.#observer?.unobserve(place);
  }

  /** A section calls this as long as it is only a gap. */
  await(place: HTMLElement, draw: () => void): () => void {
    window.addEventListener('beforeprint', this.#drawAll);
    this.#waiting.set(place, draw);
    this.#cancelRest ??= whenIdle((left) => this.#drawRest(left));
    return () => this.#waiting.delete(place);
  }

  /** Draws the section with this block. */
  drawNow(block: Block): void {
    for (const [place, draw] of [...this.#waiting]) {
      if (this.#blocks.get(place as HTMLElement)?.includes(block)) flushSync(draw);
    }
  }

  /**
   * The blocks in the sections between two heights of the window, or in the nearest section. All
   * others stay unmeasured.
   */
  blocksNear(top: number, bottom: number): readonly Block[] {
    return near([...this.#chapters], top, bottom)
      .flatMap((chapter) => near([...chapter.children], top, bottom))
      .flatMap((section) => this.#blocks.get(section as HTMLElement) ?? []);
  }

  close(): void {
    this.#cancelRest?.();
    this.#cancelRest = null;
    this.#observer?.disconnect();
    this.#observer = null;
    window.removeEventListener('beforeprint', this.#drawAll);
  }

  readonly #drawAll = (): void => {
    flushSync(() => {
      for (const draw of [...this.#waiting.values()]) draw();
    });
  };

  #look(entries: readonly IntersectionObserverEntry[]): void {
    this.#keepingPlace(() => {
      const near = entries.filter(({ target, isIntersecting }) => {
        layOut(target as HTMLElement, isIntersecting);
        return isIntersecting && this.#waiting.has(target);
      });
      if (near.length === 0) return;
      flushSync(() => {
        for (const { target } of near) this.#waiting.get(target)?.();
      });
    });
  }

  /** Keeps what is on the screen in its place when something above it gets higher. Not every browser does. */
  #keepingPlace(change: () => void): void {
    const read = this.#firstInSight();
    const before = read();
    change();
    const moved = Math.round(read() - before);
    // Only when needed: to set `scrollTop` ends a swipe, even when it stays the same.
    if (moved !== 0) (this.#scroller ?? document.documentElement).scrollTop += moved;
  }

  /** Finds the first block on the screen. Returns a function that reads where it is. */
  #firstInSight(): () => number {
    const { top } = (this.#scroller ?? document.documentElement).getBoundingClientRect();
    const sections = near([...this.#chapters], top, top).flatMap((chapter) => [...chapter.children]);
    const [section] = near(sections, top, top);
    if (!section) return () => 0;
    const isInSight = (place: Element) => place.getBoundingClientRect().bottom > top;
    const first = [...section.children].find(isInSight) ?? section;
    // Where nothing of it is on the screen, its lower edge counts.
    const edge = isInSight(first) ? 'top' : 'bottom';
    return () => first.getBoundingClientRect()[edge];
  }

  #drawRest(timeLeft: () => number): void {
    do {
      const [next] = this.#waiting.values();
      if (next) flushSync(next);
    } while (this.#waiting.size > 0 && timeLeft() > timeForSection);
    this.#cancelRest = this.#waiting.size > 0 ? whenIdle((left) => this.#drawRest(left)) : null;
  }
}

function layOut(place: HTMLElement, isNear: boolean): void {
  place.style.contentVisibility = isNear ? 'visible' : '';
}

/** The chapters and sections of all pages and tables. */
const watched = new WeakSet<HTMLElement>();

/**
 * Called before an element is measured. Far from the screen, the chapter and the section around it have the heights that
 * they had when they were last seen, and it may lie beyond them.
 */
export function layOutAround(element: HTMLElement): void {
  for (let place = element.parentElement; place; place = place.parentElement) {
    if (watched.has(place)) layOut(place, true);
  }
}

/** In milliseconds, on a slow phone. */
const timeForSection = 8;

/** In the order of the page. */
function near(places: readonly Element[], top: number, bottom: number): readonly Element[] {
  const boxes = places.map((place) => place.getBoundingClientRect());
  const away = boxes.map((box) => Math.max(box.top - bottom, top - box.bottom, 0));
  const nearest = Math.min(...away);
  return places
    .filter((_, index) => away[index] === nearest)
    .sort((a, b) => (a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1));
}

/** The work is told how many milliseconds it has left. */
function whenIdle(work: (timeLeft: () => number) => void): () => void {
  if (!('requestIdleCallback' in window)) {
    const timer = setTimeout(work, 50, () => 0);
    return () => clearTimeout(timer);
  }
  const request = requestIdleCallback((deadline) => work(() => deadline.timeRemaining()));
  return () => cancelIdleCallback(request);
}

/** Null when the page itself scrolls. */
export function scrollingParent(element: Element): HTMLElement | null {
  for (let at = element.parentElement; at; at = at.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(at).overflowY)) return at;
  }
  return null;
}
