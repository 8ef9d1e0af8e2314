import { WorkerCore } from '../worker_core.ts';

/** For code that drives this page from outside. */
declare global {
  interface Window {
    WorkerCore: typeof WorkerCore;
    /** Does the work so many times, and gives the milliseconds that each time took. */
    timed(rounds: number, work: (round: number) => Promise<unknown>): Promise<number[]>;
  }
}

window.WorkerCore = WorkerCore;
window.timed = async (rounds, work) => {
  const times: number[] = [];
  for (let round = 0; round < rounds; round++) {
    const begin = performance.now();
    await work(round);
    times.push(performance.now() - begin);
  }
  return times;
};
