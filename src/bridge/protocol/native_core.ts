/** Takes a message that the core posts: an answer to its request's port, a notification to the stream's. */
export type PostObject = (port: number, bytes: Uint8Array) => void;

/** What `initSdk` answers. */
export const CoreStart = {
  Ready: 0,
  /** The store can't be opened. */
  Failed: 1,
  /** Another tab or window has the store open. */
  InUse: 2,
  /** The store was written by a newer version of the app. */
  TooNew: 3,
  /** The store is damaged. It stays as it is until `carryOver`. */
  Damaged: 4,
  /** The device has no room for a store. */
  Full: 5,
} as const;

/** The five ways into the core. Everything else travels through them as bytes. */
export interface NativeCore {
  /** Opens the store that the configuration (JSON) names; answers one of `CoreStart`. */
  initSdk(configuration: string): Promise<number>;
  /** Says how the core reaches the app; it must be known before the first request. */
  storePostObject(post: PostObject): void;
  /** The port to which all notifications go. */
  setStreamPort(port: number): void;
  /** Hands over an encoded `FFIRequest`. Its answer arrives later, as one message on `port`. */
  asyncEvent(port: number, request: Uint8Array): void;
  /** Writes one line to the core's log; works before the start, too. */
  backendLog(level: number, text: string): void;
}

/**
 * What is wrong with an open store. `damaged`: its file has wrong bytes. `removed`: the browser has deleted the file.
 * `lost`: the file is whole, but this page can't use it any more.
 */
export type StoreDamage = 'damaged' | 'removed' | 'lost';

/** A core that keeps its store and its log on this device, where another tab has the same ones. */
export interface DeviceCore extends NativeCore {
  /**
   * After a start that answered `InUse`: waits until no other core has the store, and keeps it for the next
   * start. False when `stop` has ended the waiting.
   */
  waitForStore(configuration: string): Promise<boolean>;
  /** Answers what is queued, closes the store and lets another core have it. `initSdk` opens it again. */
  stop(): Promise<void>;
  /** Ends once a part of the open store turns out to be damaged, or with nothing when the store closes before. */
  whenDamaged(): Promise<StoreDamage | undefined>;
  /** Reads from the open store, and says whether the browser has taken its files away from this page. */
  hasLostStore(): Promise<boolean>;
  /**
   * Starts with a new store that has all that can still be read of the damaged one; answers as `initSdk` does.
   * The damaged one is kept.
   */
  carryOver(configuration: string): Promise<number>;
  /** The files of damaged stores, oldest first. While no store is open, that of the present one is among them. */
  damagedFiles(configuration: string): Promise<readonly File[]>;
  /** Removes those whose contents were carried over. */
  removeDamagedFiles(configuration: string): Promise<void>;
  /** The files of the log, oldest first; works before the start, too. */
  readLogFiles(): Promise<readonly File[]>;
}
