import type { ReactNode } from 'react';
import { setBlocErrorObserver } from '~/base/bloc.ts';
import { logLevel1 } from '~/bridge/log.ts';
import { ApplicationRoot } from '../application_root.tsx';
import type { LaunchTask } from '../launch/launch_task.ts';

/** Puts the app on the screen. */
export class RootUiTask implements LaunchTask {
  readonly #show: (content: ReactNode) => void;

  constructor(show: (content: ReactNode) => void) {
    this.#show = show;
  }

  initialize(): void {
    setBlocErrorObserver(logLevel1);
    this.#show(<ApplicationRoot />);
  }
}
