import fc from 'fast-check';
import { beforeEach, inject } from 'vitest';

declare module 'vitest' {
  interface ProvidedContext {
    /** The seed of all random numbers in this run. */
    seed: number;
  }
}

/** The seed for random tests, another one in each run. `SEED=…` repeats a run that failed. */
const seed = inject('seed');
fc.configureGlobal({ seed });
beforeEach(({ onTestFailed }) => {
  onTestFailed(() => console.error(`SEED=${seed} before the command runs this test again as it was.`));
});

export { fc };

/** Random numbers from 0 up to 1. Each `course` of a test has its own. */
export function seeded(course = 0): () => number {
  let state = Math.imul(seed, 0x9e3779b1) ^ Math.imul(course + 1, 0x85ebca6b);
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
