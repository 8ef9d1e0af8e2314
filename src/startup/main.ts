import { runningCore } from './core_worker.ts';

// The core first: its engine takes longest to load, and does so while the screens' program arrives.
runningCore();

import('./run_application.tsx')
  .then(({ runApplication }) => runApplication())
  .catch((error) => {
    console.error(error);
    document.querySelector('.start')?.setAttribute('data-failed', '');
  });
