import { logError } from '~/bridge/log.ts';
import { isMissedProgram } from '~/platform/reopening_helps.ts';
import type { LaunchTask } from '../launch/launch_task.ts';
import { offerMissedProgram } from '../offline/offer_missed_program.ts';

/**
 * Logs that an error was caught by nothing else; the app goes on. What it was only the browser's console shows, since
 * its text may quote the user. When a script couldn't be loaded for a tap, the person is told.
 */
export class PlatformErrorCatcherTask implements LaunchTask {
  readonly #end = new AbortController();

  initialize(): void {
    const note = (event: Event) => {
      if (!isNoticeOfSizes(event)) logError('Uncaught platform error');
    };
    addEventListener('error', note, { signal: this.#end.signal });
    const noteRejection = (event: PromiseRejectionEvent) => {
      note(event);
      if (isMissedProgram(event.reason)) void offerMissedProgram();
    };
    addEventListener('unhandledrejection', noteRejection, { signal: this.#end.signal });
  }

  dispose(): void {
    this.#end.abort();
  }
}

/** Sizes that change while the browser tells of others are told a frame later. That is no error, but comes as one. */
const isNoticeOfSizes = (event: Event) =>
  event instanceof ErrorEvent && event.message.startsWith('ResizeObserver loop');
