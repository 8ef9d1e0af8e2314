import { WorkerCore } from '../worker_core.ts';

/** For code that drives this page from outside: `new WorkerCore()`. */
declare global {
  interface Window {
    WorkerCore: typeof WorkerCore;
  }
}

window.WorkerCore = WorkerCore;
