/*
 * Runs launches whose tasks write their names into a list, and reads from its order what ran when.
 * Both tests go through launchApp and share the global services, so what one launch has begun is
 * ended by the reset at the start of the next.
 */
import { beforeAll, expect, test } from 'vitest';
import { runApplication } from '~/base/run_application.ts';
import { CoreInMemory } from '~/user/testing/core_in_memory.ts';
import { launchApp } from './launch_app.ts';
import type { LaunchTask } from './launch_task.ts';
import { oneAtATime } from './one_at_a_time.ts';

beforeAll(async () => void (await CoreInMemory.start()));

/**
 * A timeout gives other waiting work a chance to run in between, so an overlap would show in the
 * steps.
 */
const pause = () => new Promise((resolve) => setTimeout(resolve));

test('a restart ends the last launch, and two of them never interleave', async () => {
  const steps: string[] = [];
  let launches = 0;
  const task = (name: string, work?: () => void): LaunchTask => ({
    initialize: async () => {
      steps.push(`${name}…`);
      await pause();
      work?.();
      steps.push(name);
    },
    dispose: () => void steps.push(`end ${name}`),
  });
  const launch = oneAtATime(() => {
    launches += 1;
    const askTwice = () => {
      // From within, as a sign-out does; both get the same next launch.
      expect(runApplication()).toBe(runApplication());
    };
    // Only the first launch asks for another; if each did, they would never end.
    return launchApp(launch, [task('a'), task('b', launches === 1 ? askTwice : undefined)]);
  });

  await launch();
  // The launch that task b asked for is still the next one here, so this call shares it and no
  // third one runs.
  await launch();
  expect(steps).toEqual(['a…', 'a', 'b…', 'b', 'end a', 'end b', 'a…', 'a', 'b…', 'b']);
});

test('a task that fails stops the launch; the next launch ends what it had begun', async () => {
  const steps: string[] = [];
  const task = (name: string, initialize: () => void): LaunchTask => ({
    initialize,
    dispose: () => void steps.push(`end ${name}`),
  });
  const failing = task('failing', () => {
    throw new Error('no data');
  });
  const restart = async () => {};
  const first = launchApp(restart, [failing, task('never', () => void steps.push('never'))]);
  await expect(first).rejects.toThrow('no data');
  await launchApp(restart, [task('next', () => void steps.push('next'))]);
  // The failing task is noted before it is initialized, hence its end. The task after it never
  // began, so it has none.
  expect(steps).toEqual(['end failing', 'next']);
});
