import type { NativeCore, PostObject } from './protocol/native_core.ts';

/**
 * The app's one line to its core. Each request listens on a port of its own for the one answer;
 * notifications arrive on the stream's port for as long as the app runs.
 */
type Port = {
  readonly receive: (bytes: Uint8Array) => void;
  /** The core is gone: nothing more will arrive. */
  readonly end: () => void;
};

let core: NativeCore | undefined;
let lastPort = 0;
const ports = new Map<number, Port>();

/** From here on all requests go to this core. */
export function connectTo(newCore: NativeCore): void {
  core = newCore;
  core.storePostObject(postObject);
}

/** The connected core; undefined before the launch has made one, and after it has died. */
export const connectedCore = (): NativeCore | undefined => core;

/** Says that the core is gone: every request that still waits ends with a failure, and so does each new one. */
export function disconnect(): void {
  core = undefined;
  for (const port of [...ports.values()]) port.end();
}

export function openPort(port: Port): number {
  lastPort += 1;
  ports.set(lastPort, port);
  return lastPort;
}

export const closePort = (number: number): void => {
  ports.delete(number);
};

const postObject: PostObject = (number, bytes) => ports.get(number)?.receive(bytes);
