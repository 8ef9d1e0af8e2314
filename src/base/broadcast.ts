export type Stop = () => void;

/** Tells each event to every listener, at once and in the order in which they came. */
export class Broadcast<Event> {
  readonly #listeners = new Set<(event: Event) => void>();

  subscribe = (listener: (event: Event) => void): Stop => {
    // Wrapped, so that one function can listen twice and each stop ends its own.
    const own = (event: Event) => listener(event);
    this.#listeners.add(own);
    return () => this.#listeners.delete(own);
  };

  emit(event: Event): void {
    for (const listener of [...this.#listeners]) callSafely(() => listener(event));
  }

  close(): void {
    this.#listeners.clear();
  }
}

/**
 * A listener that throws must not stop an edit halfway. Its error surfaces by itself, right after
 * the current work.
 */
export function callSafely(call: () => void): void {
  try {
    call();
  } catch (error) {
    queueMicrotask(() => {
      throw error;
    });
  }
}
