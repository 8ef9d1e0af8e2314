import type { NativeCore, PostObject } from './native_core.ts';

type ToCore =
  | { readonly type: 'initSdk'; readonly id: number; readonly configuration: string }
  | { readonly type: 'setStreamPort'; readonly port: number }
  | { readonly type: 'asyncEvent'; readonly port: number; readonly request: Uint8Array }
  | { readonly type: 'backendLog'; readonly level: number; readonly text: string };

type FromCore =
  | { readonly type: 'alive'; readonly lock: string }
  | { readonly type: 'initialised'; readonly id: number; readonly code: number }
  | { readonly type: 'post'; readonly port: number; readonly bytes: Uint8Array };

/** The little that both ends need of a `Worker` and of a worker's global scope. */
interface Channel {
  postMessage(message: unknown): void;
  addEventListener(type: 'message', listener: (event: MessageEvent) => void): void;
}

/** Runs in the worker: serves the core to the page, over the one channel that keeps everything in order. */
export function serveCore(page: Channel, core: NativeCore): void {
  const answer = (message: FromCore) => page.postMessage(message);
  core.storePostObject((port, bytes) => answer({ type: 'post', port, bytes }));
  page.addEventListener('message', (event: MessageEvent<ToCore>) => {
    const message = event.data;
    switch (message.type) {
      case 'initSdk':
        core.initSdk(message.configuration).then((code) => {
          answer({ type: 'initialised', id: message.id, code });
        });
        break;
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
): NativeCore {
  const starts = new Map<number, (code: number) => void>();
  let post: PostObject = () => {};
  let lastStart = 0;
  let dead = false;

  const die = (reason: string) => {
    if (dead) return;
    dead = true;
    // After an error it may still live, and hold the store that the next core must open.
    worker.terminate();
    for (const finish of starts.values()) finish(1);
    starts.clear();
    onDied(reason);
  };
  const say = (message: ToCore) => worker.postMessage(message);

  worker.addEventListener('message', (event: MessageEvent<FromCore>) => {
    const message = event.data;
    switch (message.type) {
      case 'post':
        post(message.port, message.bytes);
        break;
      case 'initialised':
        starts.get(message.id)?.(message.code);
        starts.delete(message.id);
        break;
      case 'alive':
        navigator.locks.request(message.lock, () => die('The worker has ended.'));
        break;
    }
  });
  worker.addEventListener('error', (event: Event) => {
    event.preventDefault();
    die((event as ErrorEvent).message || "The worker's program couldn't be loaded.");
  });
  worker.addEventListener('messageerror', () => die('A message of the worker was unreadable.'));

  return {
    initSdk: (configuration) =>
      new Promise((finish) => {
        if (dead) return finish(1);
        lastStart += 1;
        starts.set(lastStart, finish);
        say({ type: 'initSdk', id: lastStart, configuration });
      }),
    storePostObject: (newPost) => {
      post = newPost;
    },
    setStreamPort: (port) => say({ type: 'setStreamPort', port }),
    asyncEvent: (port, request) => say({ type: 'asyncEvent', port, request }),
    backendLog: (level, text) => say({ type: 'backendLog', level, text }),
  };
}
