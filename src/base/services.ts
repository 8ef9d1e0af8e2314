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

  register<Service>(key: ServiceKey<Service>, make: () => Service): void {
    this.#makers.set(key, make);
    this.#made.delete(key);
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

  /** Forgets all services; a restart registers them afresh. */
  reset(): void {
    this.#makers.clear();
    this.#made.clear();
  }
}

export const services = new ServiceRegistry();
