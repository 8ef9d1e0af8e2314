import { logError } from '~/bridge/log.ts';
import type { LaunchTask } from '../launch/launch_task.ts';

/**
 * Notes errors that nothing else caught; the app goes on. The browser's console shows what they were.
 * The log only says that there was one, since its text may quote the user.
 */
export class PlatformErrorCatcherTask implements LaunchTask {
  readonly #end = new AbortController();

  initialize(): void {
    const note = (event: Event) => {
      if (!isNoticeOfSizes(event)) logError('Uncaught platform error');
    };
    addEventListener('error', note, { signal: this.#end.signal });
    addEventListener('unhandledrejection', note, { signal: this.#end.signal });
  }

  dispose(): void {
    this.#end.abort();
  }
}

/** Sizes that change while the browser tells of others are told a frame later. That is no error, but comes as one. */
const isNoticeOfSizes = (event: Event) =>
  event instanceof ErrorEvent && event.message.startsWith('ResizeObserver loop');
