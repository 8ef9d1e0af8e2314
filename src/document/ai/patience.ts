import { t } from '~/ui_kit/translations/index.ts';
import { AIError } from './ask_server.ts';

/** In milliseconds. A model on one's own machine may think for long before it begins. */
const longestSilence = 120_000;

/** Ends a request when its server has been silent for too long, or when the person doesn't want it any more. */
export class Patience {
  readonly #control = new AbortController();
  readonly #wanted: AbortSignal;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(wanted: AbortSignal) {
    this.#wanted = wanted;
    if (wanted.aborted) this.#stop();
    wanted.addEventListener('abort', this.#stop);
    this.renew();
  }

  get signal(): AbortSignal {
    return this.#control.signal;
  }

  /** The server has said something. */
  renew(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(
      () => this.#control.abort(new AIError(t('document.ai.silence'))),
      longestSilence,
    );
  }

  /** Ends the request, too, if it is still under way. */
  end(): void {
    clearTimeout(this.#timer);
    this.#wanted.removeEventListener('abort', this.#stop);
    this.#control.abort();
  }

  readonly #stop = (): void => this.#control.abort(this.#wanted.reason);
}
