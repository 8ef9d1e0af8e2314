import { ServiceKey, services } from './services.ts';

/** Starts the app afresh, as after a sign-in or sign-out. The launch provides it. */
export const runApplicationKey = new ServiceKey<() => Promise<void>>('runApplication');

export const runApplication = (): Promise<void> => services.get(runApplicationKey)();
