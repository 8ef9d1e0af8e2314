import type { DeviceCore } from '~/bridge/protocol/native_core.ts';
import { dataFolder } from '../data_folder.ts';

/** What the tabs say to each other about the store, which only one of them can have. */
type Word = 'whoHasIt' | 'iHaveIt';

/**
 * How long nothing is said when no tab answers: after a reload the former worker lives until its last call
 * ends, on a slow phone for seconds, and nobody should then read that the app is open elsewhere.
 */
const patience = 3000;

/** The tabs take turns at the store. They talk about it on a line of their own. */
export class StoreTurn {
  readonly #line: BroadcastChannel;
  #isOurs = false;
  /** Called when another tab says that it has the store. */
  #hearOfOwner = () => {};

  constructor(store: string) {
    this.#line = new BroadcastChannel(`store ${store}`);
    this.#line.onmessage = ({ data }: MessageEvent<Word>) => {
      if (data === 'iHaveIt') this.#hearOfOwner();
      else if (this.#isOurs) this.#say('iHaveIt');
    };
  }

  /** This tab's core has opened the store. */
  begin(): void {
    this.#isOurs = true;
    this.#say('iHaveIt');
  }

  /** The core has let go of the store, or died. */
  end(): void {
    this.#isOurs = false;
  }

  /**
   * Waits until the core can have the store, and shows meanwhile that another tab has it. A tab that nobody
   * looks at doesn't wait in line: it would take the pages from one that is only loaded anew.
   */
  async wait(core: DeviceCore, configuration: string, showElsewhere: () => void): Promise<void> {
    const stopWaiting = () => {
      if (document.hidden) void core.stop();
    };
    document.addEventListener('visibilitychange', stopWaiting);
    const timer = setTimeout(showElsewhere, patience);
    this.#hearOfOwner = showElsewhere;
    this.#say('whoHasIt');
    try {
      let isOurs = false;
      while (!isOurs) {
        await isLookedAt();
        isOurs = await core.waitForStore(configuration);
      }
    } finally {
      document.removeEventListener('visibilitychange', stopWaiting);
      clearTimeout(timer);
      this.#hearOfOwner = () => {};
    }
  }

  #say(word: Word): void {
    this.#line.postMessage(word);
  }
}

export const storeTurn = new StoreTurn(dataFolder());

const isLookedAt = (): Promise<void> =>
  new Promise((resolve) => {
    const look = () => {
      if (document.hidden) return;
      document.removeEventListener('visibilitychange', look);
      resolve();
    };
    document.addEventListener('visibilitychange', look);
    look();
  });
