interface PopoverHandle {
  readonly show: () => void;
  readonly close: () => void;
}

/** Opens and closes a popover from outside it. Without a popover on screen it does nothing. */
export class PopoverController {
  #bound: PopoverHandle | undefined;

  /** Called by the popover that takes this controller. Returns what lets it go again. */
  bind(popover: PopoverHandle): () => void {
    this.#bound = popover;
    return () => {
      if (this.#bound === popover) this.#bound = undefined;
    };
  }

  readonly show = (): void => this.#bound?.show();
  readonly close = (): void => this.#bound?.close();
}

/** Keeps at most one popover of a group open. */
export class PopoverMutex {
  #current: PopoverHandle | undefined;

  take(popover: PopoverHandle): void {
    if (this.#current !== popover) this.close();
    this.#current = popover;
  }

  release(popover: PopoverHandle): void {
    if (this.#current === popover) this.#current = undefined;
  }

  readonly close = (): void => {
    const open = this.#current;
    this.#current = undefined;
    open?.close();
  };
}
