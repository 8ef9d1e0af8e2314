/*
 * Measures the core in its worker through four series: restarts, small writes, small reads and
 * bursts of writes. One account is made first, and each restart opens the same folder, so
 * GetUserProfile has a profile to find. The last core started then serves the other series. The
 * callback returns raw times, and the medians are taken outside it.
 */
import { inCoreBrowser } from './core_browser.ts';
import { type Measurement, median } from './measurement.ts';

/** The core in its worker. */
export default async function measureLocalCore(): Promise<Measurement[]> {
  const { starts, writes, bursts, reads } = await inCoreBrowser(async () => {
    const timed = async (work: () => Promise<unknown>) => {
      const begin = performance.now();
      await work();
      return performance.now() - begin;
    };
    const starts: number[] = [];
    let core = new window.WorkerCore();
    await core.init('/bench');
    await core.send('SignUp', { email: 'a@b.c', password: 'x' });
    for (let round = 0; round < 9; round++) {
      // The old core is ended outside the timed part, so a start counts only the new worker, its
      // init and the first answer.
      core.kill();
      starts.push(
        await timed(async () => {
          core = new window.WorkerCore();
          await core.init('/bench');
          await core.send('GetUserProfile');
        }),
      );
    }
    const writes: number[] = [];
    const reads: number[] = [];
    const bursts: number[] = [];
    // Reads the variable core at each call, and so uses the one from the last restart.
    const write = (id: string) => core.send('CreateReminder', { id, title: 'Water the plants' });
    for (let n = 0; n < 500; n++) {
      writes.push(await timed(() => write(`${n}`)));
      reads.push(await timed(() => core.send('GetAppearanceSetting')));
    }
    for (let round = 0; round < 20; round++) {
      // Ids such as 3-42 can't meet those of the single writes, which are plain numbers.
      const ids = Array.from({ length: 100 }, (_, n) => `${round}-${n}`);
      bursts.push(await timed(() => Promise.all(ids.map(write))));
    }
    return { starts, writes, bursts, reads };
  });
  // The last figure turns the read time around: a median of 0.5 ms makes 2000 round trips a
  // second.
  return [
    { name: 'worker started, first request answered', value: median(starts), unit: 'ms', limit: 300 },
    { name: 'small write, acknowledged and durable', value: median(writes), unit: 'ms', limit: 2 },
    { name: '100 such writes sent at once', value: median(bursts), unit: 'ms' },
    { name: 'small read', value: median(reads), unit: 'ms' },
    {
      name: 'round trips through the worker, one after the other',
      value: 1000 / median(reads),
      unit: 'a second',
    },
  ];
}
