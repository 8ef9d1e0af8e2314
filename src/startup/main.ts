import { reopen, reopeningHelps } from '~/platform/reopening_helps.ts';
import { runningCore } from './core_worker.ts';

// The core first: its engine takes longest to load, and does so while the screens' program arrives.
runningCore();

/** How long the first visit's other downloads wait, so that they take nothing from the first screens. */
const patience = 3000;

async function start(): Promise<void> {
  const { runApplication } = await import('./run_application.tsx');
  await runApplication();
  const { keepAppOffline } = await import('./offline/offline_app.ts');
  setTimeout(keepAppOffline, patience);
}

start().catch(async (error) => {
  console.error(error);
  document.querySelector('.start')?.setAttribute('data-failed', '');
  // Nothing can be lost here, and a newer version may have what this one lacks.
  if (await reopeningHelps()) reopen();
});
