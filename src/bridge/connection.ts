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
let logKeeper: Pick<NativeCore, 'backendLog'> | undefined;
let lastPort = 0;
const ports = new Map<number, Port>();

/** From here on all requests go to this core. */
export function connectTo(newCore: NativeCore): void {
  core = newCore;
  logKeeper = newCore;
  core.storePostObject(postObject);
}

/** The connected core; undefined before the first start, and from its death to the next one. */
export const connectedCore = (): NativeCore | undefined => core;

/** The log works before the core has started. Requests don't: they may come from a screen of the last run. */
export const keepLogIn = (newKeeper: Pick<NativeCore, 'backendLog'>): void => {
  logKeeper = newKeeper;
};

export const connectedLog = () => logKeeper;

/** Says that the core is gone: every request that still waits ends with a failure, and so does each new one. */
export function disconnect(): void {
  core = undefined;
  logKeeper = undefined;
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

let heard = 0;
/** How many messages have come from the core: it is alive while they become more. */
export const messagesHeard = (): number => heard;

const postObject: PostObject = (number, bytes) => {
  heard += 1;
  ports.get(number)?.receive(bytes);
};
