import { runApplication } from '~/base/run_application.ts';
import type { DeviceCore } from '~/bridge/protocol/native_core.ts';
import { dataFolder } from '../data_folder.ts';

/** What the tabs say to each other about the store, which only one of them can have. */
type Word = 'whoHasIt' | 'iHaveIt' | 'mayIHaveIt';

export interface Elsewhere {
  /** Asks the other tab for the store. Absent while no other tab has answered: it can't be asked. */
  readonly openHere?: () => void;
  /** The other tab has been asked. */
  readonly isAsked: boolean;
}

/**
 * How long nothing is said when no tab answers: after a reload the former worker lives until its last call
 * ends, on a slow phone for seconds, and nobody should then read that the app is open elsewhere.
 */
const patience = 3000;

/** The tabs take turns at the store. They talk about it on a line of their own. */
export class StoreTurn {
  readonly #line: BroadcastChannel;
  #isOurs = false;
  /** Another tab has asked for the store. */
  #isPromised = false;
  /** Called when another tab says that it has the store. */
  #hearOfOwner = () => {};

  /** `restart` ends the run of the app, which stores what waits, and begins another that lets go of the store. */
  constructor(store: string, restart: () => void) {
    this.#line = new BroadcastChannel(`store ${store}`);
    this.#line.onmessage = ({ data }: MessageEvent<Word>) => {
      if (data === 'iHaveIt') this.#hearOfOwner();
      else if (this.#isOurs && data === 'whoHasIt') this.#say('iHaveIt');
      else if (this.#isOurs && data === 'mayIHaveIt') {
        this.#isOurs = false;
        this.#isPromised = true;
        restart();
      }
    };
  }

  /** This tab's core has opened the store. */
  begin(): void {
    this.#isOurs = true;
    this.#say('iHaveIt');
  }

  /** The core is gone, and the store with it. */
  end(): void {
    this.#isOurs = false;
  }

  /** Lets the tab have the store that has asked for it. */
  async keepPromise(core: DeviceCore): Promise<void> {
    if (!this.#isPromised) return;
    this.#isPromised = false;
    await core.stop();
  }

  /**
   * Waits until the core can have the store, and shows meanwhile that another tab has it. A tab that nobody
   * looks at doesn't wait in line: it would take the pages from one that is only loaded anew.
   */
  async wait(core: DeviceCore, configuration: string, draw: (elsewhere: Elsewhere) => void): Promise<void> {
    let isWaiting = true;
    let isShown = false;
    const show = (elsewhere: Elsewhere) => {
      isShown = true;
      draw(elsewhere);
    };
    let canBeAsked = false;
    let isAsked = false;
    const openHere = () => {
      // The button may be tapped while the store is already being opened, and would cover what comes then.
      if (!isWaiting) return;
      isAsked = true;
      this.#say('mayIHaveIt');
      show({ openHere, isAsked });
    };
    const timer = setTimeout(() => show({ isAsked }), patience);
    this.#hearOfOwner = () => {
      clearTimeout(timer);
      // The one that was asked has let go, and another one was first in line.
      if (isAsked) openHere();
      else if (!canBeAsked) show({ openHere, isAsked });
      canBeAsked = true;
    };
    const leaveLine = () => {
      if (!document.hidden) return;
      void core.stop();
      // Or the other tab would have to let go again and again, while nobody takes the store.
      if (isAsked) show({ openHere, isAsked: false });
      isAsked = false;
    };
    document.addEventListener('visibilitychange', leaveLine);
    this.#say('whoHasIt');
    try {
      let isOurs = false;
      while (!isOurs) {
        await isLookedAt();
        isOurs = await core.waitForStore(configuration);
      }
      if (isShown) show({ isAsked: true });
    } finally {
      isWaiting = false;
      document.removeEventListener('visibilitychange', leaveLine);
      clearTimeout(timer);
      this.#hearOfOwner = () => {};
    }
  }

  #say(word: Word): void {
    this.#line.postMessage(word);
  }
}

export const storeTurn = new StoreTurn(dataFolder(), () => void runApplication());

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
