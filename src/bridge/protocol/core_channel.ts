import { CoreStart, type DeviceCore, type PostObject } from './native_core.ts';

/** What the page asks of the core itself and waits for, each with its argument. */
type Calls = Omit<DeviceCore, 'storePostObject' | 'setStreamPort' | 'asyncEvent' | 'backendLog'>;

type ToCore =
  | { readonly type: 'call'; readonly id: number; readonly name: keyof Calls; readonly argument: string }
  | { readonly type: 'setStreamPort'; readonly port: number }
  | { readonly type: 'asyncEvent'; readonly port: number; readonly request: Uint8Array }
  | { readonly type: 'backendLog'; readonly level: number; readonly text: string };

type FromCore =
  | { readonly type: 'alive'; readonly lock: string }
  | { readonly type: 'returned'; readonly id: number; readonly value: unknown }
  | { readonly type: 'thrown'; readonly id: number; readonly error: unknown }
  | { readonly type: 'post'; readonly port: number; readonly bytes: Uint8Array };

/** The little that both ends need of a `Worker` and of a worker's global scope. */
interface Channel {
  postMessage(message: unknown): void;
  addEventListener(type: 'message', listener: (event: MessageEvent) => void): void;
}

/**
 * Runs in the worker: serves the core to the page, over the one channel that keeps everything in order. What the page
 * asks of a core whose program is still on its way waits for it.
 */
export function serveCore(page: Channel, core: DeviceCore | Promise<DeviceCore>): void {
  const answer = (message: FromCore) => page.postMessage(message);
  const loading = Promise.resolve(core).then((core) => {
    core.storePostObject((port, bytes) => answer({ type: 'post', port, bytes }));
    return core;
  });
  loading.catch((error) => {
    // Thrown from a timer, as the page gets an `error` event for that, but none for a rejected promise.
    setTimeout(() => {
      throw error;
    });
  });
  page.addEventListener('message', async (event: MessageEvent<ToCore>) => {
    const core = await loading;
    const message = event.data;
    switch (message.type) {
      case 'call': {
        const { id, name, argument } = message;
        core[name](argument).then(
          (value) => answer({ type: 'returned', id, value }),
          (error) => answer({ type: 'thrown', id, error }),
        );
        break;
      }
      case 'setStreamPort':
        core.setStreamPort(message.port);
        break;
      case 'asyncEvent':
        core.asyncEvent(message.port, message.request);
        break;
      case 'backendLog':
        core.backendLog(message.level, message.text);
        break;
    }
  });
  holdLifeLock((lock) => answer({ type: 'alive', lock }));
}

/**
 * A worker that is killed says nothing. So it holds a lock for as long as it lives, and the page
 * waits for that lock: the browser hands it over at the moment of the worker's death.
 */
function holdLifeLock(announce: (lock: string) => void): void {
  const lock = `core-life-${crypto.randomUUID()}`;
  // Node has no locks; there the core runs in place and can't be killed.
  globalThis.navigator?.locks?.request(lock, () => {
    announce(lock);
    return new Promise(() => {});
  });
}

/** The page's end: the core in a worker, as if it were here. `onDied` is called once, if ever. */
export function connectCore(
  worker: Channel & {
    addEventListener(type: string, listener: (event: Event) => void): void;
    terminate(): void;
  },
  onDied: (reason: string) => void,
): DeviceCore {
  const calls = new Map<number, { resolve: (value: never) => void; reject: (error: unknown) => void }>();
  let post: PostObject = () => {};
  let lastCall = 0;
  let dead = false;

  const die = (reason: string) => {
    if (dead) return;
    dead = true;
    // After an error it may still live, and hold the store that the next core must open.
    worker.terminate();
    for (const { reject } of calls.values()) reject(new Error(reason));
    calls.clear();
    onDied(reason);
  };
  const say = (message: ToCore) => worker.postMessage(message);
  const call = <Name extends keyof Calls>(name: Name, argument = ''): ReturnType<Calls[Name]> =>
    new Promise((resolve, reject) => {
      if (dead) return reject(new Error('The worker has ended.'));
      lastCall += 1;
      calls.set(lastCall, { resolve, reject });
      say({ type: 'call', id: lastCall, name, argument });
    }) as ReturnType<Calls[Name]>;

  worker.addEventListener('message', (event: MessageEvent<FromCore>) => {
    const message = event.data;
    switch (message.type) {
      case 'post':
        post(message.port, message.bytes);
        break;
      case 'returned':
        calls.get(message.id)?.resolve(message.value as never);
        calls.delete(message.id);
        break;
      case 'thrown':
        calls.get(message.id)?.reject(message.error);
        calls.delete(message.id);
        break;
      case 'alive':
        navigator.locks.request(message.lock, () => die('The worker has ended.'));
        break;
    }
  });
  worker.addEventListener('error', (event: Event) => {
    event.preventDefault();
    die(placeOf(event as ErrorEvent) || "The worker's program couldn't be loaded.");
  });
  worker.addEventListener('messageerror', () => die('A message of the worker was unreadable.'));

  return {
    initSdk: (configuration) => call('initSdk', configuration).catch(() => CoreStart.Failed),
    waitForStore: (configuration) => call('waitForStore', configuration),
    stop: () => call('stop'),
    whenDamaged: () => call('whenDamaged'),
    hasLostStore: () => call('hasLostStore'),
    carryOver: (configuration) => call('carryOver', configuration),
    damagedFiles: (configuration) => call('damagedFiles', configuration),
    removeDamagedFiles: (configuration) => call('removeDamagedFiles', configuration),
    readLogFiles: () => call('readLogFiles'),
    storePostObject: (newPost) => {
      post = newPost;
    },
    setStreamPort: (port) => say({ type: 'setStreamPort', port }),
    asyncEvent: (port, request) => say({ type: 'asyncEvent', port, request }),
    backendLog: (level, text) => say({ type: 'backendLog', level, text }),
  };
}

/** The kind and place of what a worker didn't catch, as `describeError` has them. */
const placeOf = ({ message, filename, lineno, colno }: ErrorEvent): string | undefined =>
  filename && `${/\w*Error\b/.exec(message)?.[0] ?? 'Error'} ${filename}:${lineno}:${colno}`;
