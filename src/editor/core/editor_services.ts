import type { ServiceKey } from '~/base/services.ts';

/**
 * What the editor's view hands in while it stands: its services for selection, keyboard and scrolling,
 * its renderer and its style. The rooms that own them make the keys.
 */
export class EditorServices {
  readonly #services = new Map<ServiceKey<unknown>, unknown>();

  /** Null while the view doesn't stand. */
  get<Service>(key: ServiceKey<Service>): Service | null {
    return (this.#services.get(key) as Service | undefined) ?? null;
  }

  /** Answers with the function that takes the service away again. */
  put<Service>(key: ServiceKey<Service>, service: Service): () => void {
    this.#services.set(key, service);
    return () => {
      // A newer view may have taken the place meanwhile.
      if (this.#services.get(key) === service) this.#services.delete(key);
    };
  }
}
