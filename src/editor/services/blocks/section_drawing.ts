import { flushSync } from 'react-dom';
import type { Node } from '~/editor/core/node.ts';

interface Waiting {
  readonly nodes: readonly Node[];
  readonly draw: () => void;
}

/**
 * Which sections of a long page are drawn already. What comes near the screen is drawn at once; the rest
 * follows piece by piece whenever the page has nothing else to do, so that a screen reader and the
 * browser's search find all of it.
 */
export class SectionDrawing {
  /** By the element that keeps the section's place. */
  readonly #waiting = new Map<Element, Waiting>();
  #observer: IntersectionObserver | null = null;
  #cancelRest: (() => void) | null = null;

  /** The section calls this as long as it is only a gap. Answers with what ends the waiting. */
  await(place: HTMLElement, waiting: Waiting): () => void {
    this.#observer ??= new IntersectionObserver((entries) => this.#drawNear(entries), {
      root: scrollingParent(place),
      rootMargin: '100% 0px',
    });
    this.#waiting.set(place, waiting);
    this.#observer.observe(place);
    this.#cancelRest ??= whenIdle(() => this.#drawOne());
    return () => {
      this.#waiting.delete(place);
      this.#observer?.unobserve(place);
    };
  }

  /** Draws the section with this top-level block. */
  drawNow(node: Node): void {
    const section = [...this.#waiting.values()].find(({ nodes }) => nodes.includes(node));
    if (section) flushSync(section.draw);
  }

  close(): void {
    this.#cancelRest?.();
    this.#cancelRest = null;
    this.#observer?.disconnect();
    this.#observer = null;
  }

  #drawNear(entries: readonly IntersectionObserverEntry[]): void {
    const near = entries.filter((entry) => entry.isIntersecting);
    flushSync(() => {
      for (const { target } of near) this.#waiting.get(target)?.draw();
    });
  }

  #drawOne(): void {
    const [next] = this.#waiting.values();
    if (next) flushSync(next.draw);
    this.#cancelRest = this.#waiting.size > 0 ? whenIdle(() => this.#drawOne()) : null;
  }
}

function whenIdle(work: () => void): () => void {
  if (!('requestIdleCallback' in window)) {
    const timer = setTimeout(work, 50);
    return () => clearTimeout(timer);
  }
  const request = requestIdleCallback(work);
  return () => cancelIdleCallback(request);
}

/** Null when the page itself scrolls. */
export function scrollingParent(element: Element): HTMLElement | null {
  for (let at = element.parentElement; at; at = at.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(at).overflowY)) return at;
  }
  return null;
}
