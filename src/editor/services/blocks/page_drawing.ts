import { flushSync } from 'react-dom';
import type { Node as Block } from '~/editor/core/node.ts';

/**
 * Which sections of a long page or table are drawn already, and where they are. What comes near the screen is drawn
 * at once; the rest follows piece by piece whenever the page has nothing else to do, so that a screen
 * reader and the browser's search find all of it.
 */
export class PageDrawing {
  readonly #chapters = new Set<HTMLElement>();
  readonly #blocks = new Map<HTMLElement, readonly Block[]>();
  readonly #waiting = new Map<Element, () => void>();
  #observer: IntersectionObserver | null = null;
  #cancelRest: (() => void) | null = null;

  /** Answers, as the two below, with what takes it away again. */
  addChapter(place: HTMLElement): () => void {
    this.#chapters.add(place);
    return () => this.#chapters.delete(place);
  }

  addSection(place: HTMLElement, blocks: readonly Block[]): () => void {
    this.#blocks.set(place, blocks);
    return () => this.#blocks.delete(place);
  }

  /** A section calls this as long as it is only a gap. */
  await(place: HTMLElement, draw: () => void): () => void {
    this.#observer ??= new IntersectionObserver((entries) => this.#drawNear(entries), {
      root: scrollingParent(place),
      rootMargin: '100% 0px',
    });
    window.addEventListener('beforeprint', this.#drawAll);
    this.#waiting.set(place, draw);
    this.#observer.observe(place);
    this.#cancelRest ??= whenIdle((left) => this.#drawRest(left));
    return () => {
      this.#waiting.delete(place);
      this.#observer?.unobserve(place);
    };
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

  #drawNear(entries: readonly IntersectionObserverEntry[]): void {
    const near = entries.filter((entry) => entry.isIntersecting);
    flushSync(() => {
      for (const { target } of near) this.#waiting.get(target)?.();
    });
  }

  #drawRest(timeLeft: () => number): void {
    do {
      const [next] = this.#waiting.values();
      if (next) flushSync(next);
    } while (this.#waiting.size > 0 && timeLeft() > timeForSection);
    this.#cancelRest = this.#waiting.size > 0 ? whenIdle((left) => this.#drawRest(left)) : null;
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
