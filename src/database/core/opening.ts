import type { CoreResult } from '~/bridge/dispatch.ts';
import type { DatabaseController } from './database_controller.ts';

/** Waits until a view that somebody holds is open, or can't be opened. */
export const opening = (database: DatabaseController): Promise<CoreResult<void>> =>
  new Promise((resolve) => {
    const look = () => {
      const { loadingState } = database.state;
      if (loadingState.type !== 'finish') return;
      stop();
      resolve(loadingState.successOrFail);
    };
    const stop = database.subscribe(look);
    look();
  });
