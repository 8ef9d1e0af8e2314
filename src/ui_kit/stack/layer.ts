import type { ReactNode } from 'react';
import type { Beginning } from './beginning.ts';
import type { FocusPlace } from './focus_place.ts';
import type { PageMotion } from './route_table.ts';

/** Answers whether the layer may close; only an explicit false keeps it. */
export type CloseGuard = () => boolean | undefined | Promise<boolean | undefined>;
/** Told whether the person gives up what they have entered: by Escape, "×" or "Cancel", but not by leaving. */
export type ClosingWork = (isGivenUp: boolean) => void | Promise<void>;

/** What an element keeps for a reload: an id, where it is scrolled to, or what was set. All of it must survive as JSON. */
export type KeptValue = number | string | object;
export type Kept = Readonly<Record<string, KeptValue>>;

/** What is open inside a layer, such as a menu. "Back" ends it before it closes the layer. */
export interface InnerStep {
  readonly id: string;
  readonly end: () => void;
}

export interface NewLayer {
  /** Only pages that a reload can open again have one. */
  readonly address?: string;
  readonly draw: () => ReactNode;
  /** A page hides what lies under it; a sheet, a popover or a dialog leaves it in sight. */
  readonly isPage: boolean;
  /** Takes the whole width of a wide window, where other pages keep a phone's. */
  readonly isWide?: boolean;
  readonly motion: PageMotion;
  /** What the Escape key does while this is on top. Without it, Escape is left to the content. */
  readonly onEscape?: () => void;
  /** With this, what lies beneath can still be pressed. A press there calls it, and then reaches what was pressed. */
  readonly onPressBeneath?: (() => void) | undefined;
}

/** One open thing: a page, a sheet, a popover or a dialog. It stays the same object until it is gone. */
export class Layer implements NewLayer {
  readonly id: string;
  address?: string;
  readonly draw: () => ReactNode;
  readonly isPage: boolean;
  readonly isWide: boolean;
  readonly motion: PageMotion;
  readonly onEscape?: () => void;
  readonly onPressBeneath?: (() => void) | undefined;

  readonly guards = new Set<CloseGuard>();
  readonly closingWork = new Set<ClosingWork>();
  /** The one that was opened last ends first. */
  innerSteps: readonly InnerStep[] = [];
  /** Where the page is scrolled to, for a reload. */
  beginning?: Beginning | undefined;
  /** What its elements keep for a reload, by name, such as the month of a calendar. */
  kept?: Kept | undefined;
  /** Where the focus was when this opened, and returns to. */
  returnFocusTo: FocusPlace | null = null;
  /** What the window is called while this is on top, or only things without a title are. */
  title = '';
  /** Whether whoever opened this waits for what it is closed with. */
  isAwaited = false;
  /** True while a guard is being asked, so that it isn't asked twice. */
  isAsking = false;

  #isGivenUp = false;
  #finish: (value: unknown) => void = () => {};
  /** The value with which this was closed; undefined when it was dismissed. */
  readonly result = new Promise<unknown>((resolve) => {
    this.#finish = resolve;
  });

  /** Closes this and everything opened on top of it. False when something that was asked would not close. */
  readonly close: (value?: unknown) => Promise<boolean>;

  constructor(id: string, layer: NewLayer, close: (layer: Layer, value: unknown) => Promise<boolean>) {
    this.id = id;
    this.close = (value) => close(this, value);
    this.address = layer.address;
    this.draw = layer.draw;
    this.isPage = layer.isPage;
    this.isWide = layer.isWide ?? !layer.isPage;
    this.motion = layer.motion;
    this.onEscape = layer.onEscape;
    this.onPressBeneath = layer.onPressBeneath;
  }

  /** Closes this for somebody who doesn't want what they have entered in it. */
  readonly giveUp = async (): Promise<boolean> => {
    this.#isGivenUp = true;
    const isClosed = await this.close();
    if (!isClosed) this.#isGivenUp = false;
    return isClosed;
  };

  async mayClose(): Promise<boolean> {
    if (this.isAsking) return false;
    this.isAsking = true;
    try {
      for (const guard of [...this.guards]) {
        if ((await guard()) === false) return false;
      }
      return true;
    } finally {
      this.isAsking = false;
    }
  }

  /** Saves what is unsaved, then hands the value to whoever opened this. */
  async finish(value: unknown): Promise<void> {
    if (this.closingWork.size > 0) {
      const outcomes = await Promise.allSettled(
        [...this.closingWork].map(async (work) => work(this.#isGivenUp)),
      );
      for (const outcome of outcomes) if (outcome.status === 'rejected') reportError(outcome.reason);
    }
    this.#finish(value);
  }
}
