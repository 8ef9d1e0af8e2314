/** Makes a service, and lets go of what it holds. */
interface ServiceMaker<Service> {
  make(): Service;
  /** Called by the reset, if the service was ever made. */
  dispose?(service: Service): void | Promise<void>;
}

/** The name of a service together with its type, and with its maker where that needs nothing from the launch. */
export class ServiceKey<Service> {
  /** Only for the compiler: two keys of different services don't fit each other. */
  declare readonly service: Service;
  constructor(
    readonly name: string,
    readonly maker?: ServiceMaker<Service>,
  ) {}
}

/** What the app's rooms share in one run. Each service is made when it is first asked for. */
export class ServiceRegistry {
  readonly #makers = new Map<ServiceKey<unknown>, ServiceMaker<unknown>>();
  readonly #made = new Map<ServiceKey<unknown>, unknown>();

  /** Says how to make a service whose key doesn't, or how to make it in another way. */
  register<Service>(
    key: ServiceKey<Service>,
    make: () => Service,
    dispose?: (service: Service) => void | Promise<void>,
  ): void {
    this.#makers.set(key, { make, dispose } as ServiceMaker<unknown>);
    this.#made.delete(key);
  }

  get<Service>(key: ServiceKey<Service>): Service {
    if (!this.#made.has(key)) {
      const maker = this.#makerOf(key);
      if (!maker) throw new Error(`The service ${key.name} isn't registered.`);
      this.#made.set(key, maker.make());
    }
    return this.#made.get(key) as Service;
  }

  has(key: ServiceKey<unknown>): boolean {
    return this.#makerOf(key) !== undefined;
  }

  /**
   * Disposes and forgets all services, those made first before the others; a restart makes them afresh. Returns what
   * went wrong: one that can't end keeps no other from it.
   */
  async reset(): Promise<readonly unknown[]> {
    const failures: unknown[] = [];
    for (const [key, service] of [...this.#made]) {
      try {
        await this.#makerOf(key)?.dispose?.(service);
      } catch (failure) {
        failures.push(failure);
      }
    }
    this.#makers.clear();
    this.#made.clear();
    return failures;
  }

  #makerOf = (key: ServiceKey<unknown>): ServiceMaker<unknown> | undefined =>
    this.#makers.get(key) ?? key.maker;
}

export const services = new ServiceRegistry();
