/** The name of a service together with its type. */
export class ServiceKey<Service> {
  /** Only for the compiler: two keys of different services don't fit each other. */
  declare readonly service: Service;
  constructor(readonly name: string) {}
}

/**
 * What the app's rooms share in one run. The launch registers each service with a function that
 * makes it; it is made when it is first asked for.
 */
export class ServiceRegistry {
  readonly #makers = new Map<ServiceKey<unknown>, () => unknown>();
  readonly #made = new Map<ServiceKey<unknown>, unknown>();
  readonly #disposals = new Map<ServiceKey<unknown>, (service: never) => void | Promise<void>>();

  /** `dispose` lets go of what the service holds. It is called by the reset, if the service was ever made. */
  register<Service>(
    key: ServiceKey<Service>,
    make: () => Service,
    dispose?: (service: Service) => void | Promise<void>,
  ): void {
    this.#makers.set(key, make);
    this.#made.delete(key);
    if (dispose) this.#disposals.set(key, dispose);
    else this.#disposals.delete(key);
  }

  get<Service>(key: ServiceKey<Service>): Service {
    if (!this.#made.has(key)) {
      const make = this.#makers.get(key);
      if (!make) throw new Error(`The service ${key.name} isn't registered.`);
      this.#made.set(key, make());
    }
    return this.#made.get(key) as Service;
  }

  has(key: ServiceKey<unknown>): boolean {
    return this.#makers.has(key);
  }

  /** Disposes and forgets all services, those made first before the others; a restart registers them afresh. */
  async reset(): Promise<void> {
    for (const [key, service] of [...this.#made]) await this.#disposals.get(key)?.(service as never);
    this.#makers.clear();
    this.#made.clear();
    this.#disposals.clear();
  }
}

export const services = new ServiceRegistry();
