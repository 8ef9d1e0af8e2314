import { isKeyWalk } from './key_walk.ts';

const stops = 'a[href], button:not(:disabled), input, textarea, [tabindex]';
/** So many things beside each other can go together, as with a row of a wide table. */
const reach = 100;

const isThere = (element: HTMLElement) => element.isConnected && element.getClientRects().length > 0;

/** The nearest come first: what is in the same box, there what may move up into the place, then what stands before it. */
function placesAround(element: HTMLElement): HTMLElement[] {
  const places: HTMLElement[] = [];
  let box = element;
  while (box.parentElement && !box.matches('[data-layer]') && places.length < reach) {
    const others = [...box.parentElement.querySelectorAll<HTMLElement>(stops)].filter(
      (other) => !box.contains(other),
    );
    const next = others.findIndex(
      (other) => box.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING,
    );
    const end = next < 0 ? others.length : next;
    places.push(...others.slice(end, end + reach), ...others.slice(Math.max(0, end - reach), end).reverse());
    box = box.parentElement;
  }
  return places;
}

/** Where the focus is, and what stands around it: that gets it when its own place goes. */
export class FocusPlace {
  readonly #element: HTMLElement;
  readonly #around: readonly HTMLElement[];

  constructor(element: HTMLElement) {
    this.#element = element;
    this.#around = placesAround(element);
  }

  get isGone(): boolean {
    return !isThere(this.#element);
  }

  /** Only keys need another place. After a tap, a phone would bring its keyboard when a text field gets the focus. */
  takeFocus(): void {
    const place = this.isGone && isKeyWalk() ? this.#around.find(isThere) : this.#element;
    place?.focus({ preventScroll: true });
  }
}

/** For people who use keys: gives the focus to the nearest element when its own goes. Returns what ends it. */
export function keepFocus(): () => void {
  let place: FocusPlace | undefined;
  const changes = new MutationObserver(() => {
    if (document.activeElement === document.body && place?.isGone) place.takeFocus();
  });
  const focused = ({ target }: FocusEvent) => {
    changes.disconnect();
    place = isKeyWalk() && target instanceof HTMLElement ? new FocusPlace(target) : undefined;
    if (place) changes.observe(document.body, { childList: true, subtree: true });
  };
  window.addEventListener('focusin', focused);
  return () => {
    window.removeEventListener('focusin', focused);
    changes.disconnect();
  };
}
