import type { IntegrationMode } from '~/base/integration_mode.ts';
import type { ServiceRegistry } from '~/base/services.ts';

interface LaunchConfiguration {
  readonly version: string;
  readonly environment: Readonly<Record<string, string>>;
}

export interface LaunchContext {
  readonly registry: ServiceRegistry;
  readonly mode: IntegrationMode;
  readonly configuration: LaunchConfiguration;
  /** Starts the app afresh, once this launch has ended. */
  readonly restart: () => Promise<void>;
}

/** One step of the launch. The next begins when it has ended; an error that it throws stops the launch. */
export interface LaunchTask {
  initialize(context: LaunchContext): void | Promise<void>;
  /** Lets go of what the step has started. A restart calls it, also for a step that failed half-way. */
  dispose?(): void | Promise<void>;
}
