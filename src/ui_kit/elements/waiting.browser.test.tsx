/*
 * Moves from a sign-in page to a slow home page in a real browser and looks at the running
 * animations. The page that leaves must hold still while the next one waits, and two waits in a
 * row must share one start time. SlowHome hands its next step out through `goOn`, so the test
 * decides when each wait ends.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { navigate } from '../stack/navigation.ts';
import type { RouteTable } from '../stack/route_table.ts';
import { showInTest } from '../stack/show_in_test.tsx';
import { Waiting } from './waiting.tsx';

let goOn = () => {};
/** Waits for its program, then for its pages. */
function SlowHome() {
  const [step, setStep] = useState(0);
  // Set anew at each draw, so a call goes one step on from what was drawn last: 0 and 1 wait, 2
  // shows the heading.
  goOn = () => setStep(step + 1);
  // The changing key makes React mount a second Waiting instead of keeping the first, which is
  // what puts the handing over to the test.
  return step < 2 ? <Waiting key={step} /> : <h1>Home</h1>;
}

const table: RouteTable = {
  routes: {
    '/SignInScreen': { page: () => <h1>Sign in</h1>, motion: 'fade' },
    '/home': { page: () => <SlowHome /> },
  },
  tabs: { paths: ['/home'], shell: ({ pages }) => pages },
  missing: () => null,
};

const stateOf = (selector: string) => document.querySelector(selector)?.getAnimations()[0];

test('who gives way stays until the next page has something to show, and waits in a row are one', async () => {
  history.replaceState(null, '', '/SignInScreen');
  const hide = showInTest(table);
  await expect.element(page.getByText('Sign in')).toBeVisible();
  await navigate('/home');
  await expect.poll(() => stateOf('[data-motion][data-phase="closing"]')?.playState).toBe('paused');

  const first = document.querySelector('[data-waiting]');
  // Without an animation this is NaN and with one that hasn't started 0; the next check turns both
  // down.
  const began = Number(stateOf('[data-waiting]')?.startTime);
  expect(began).toBeGreaterThan(0);
  goOn();
  await expect.poll(() => document.querySelector('[data-waiting]')).not.toBe(first);
  expect(stateOf('[data-waiting]')?.startTime).toBeCloseTo(began, 1);
  expect(stateOf('[data-motion][data-phase="closing"]')?.playState).toBe('paused');

  goOn();
  await expect.element(page.getByText('Home')).toBeVisible();
  await expect.element(page.getByText('Sign in')).not.toBeInTheDocument();
  hide();
});
