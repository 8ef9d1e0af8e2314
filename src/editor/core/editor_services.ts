import type { ServiceKey } from '~/base/services.ts';

/**
 * What the editor's view hands in while it stands: its services for selection, keyboard and scrolling,
 * its renderer and its style. The rooms that own them make the keys.
 *
 * A page may lie open over itself. The view that came last then serves, and after it the one below again.
 */
export class EditorServices {
  readonly #services = new Map<ServiceKey<unknown>, readonly unknown[]>();

  /** Null while no view stands. */
  get<Service>(key: ServiceKey<Service>): Service | null {
    return (this.#services.get(key)?.at(-1) as Service | undefined) ?? null;
  }

  /** Answers with the function that takes the service away again. */
  put<Service>(key: ServiceKey<Service>, service: Service): () => void {
    this.#services.set(key, [...(this.#services.get(key) ?? []), service]);
    return () => {
      const left = this.#services.get(key)?.filter((other) => other !== service) ?? [];
      this.#services.set(key, left);
    };
  }
}
