import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type axe from 'axe-core';
import type { Page } from 'playwright-core';
import { settled } from './settled.ts';

declare global {
  interface Window {
    axe: typeof axe;
  }
}

const checks = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');
const all: axe.RunOptions = {
  runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
  rules: { 'label-content-name-mismatch': { enabled: true } },
};
/** The checks that depend on colours, for a screen that was already checked in its other theme. */
export const onlyColours: axe.RunOptions = {
  runOnly: { type: 'rule', values: ['color-contrast', 'link-in-text-block'] },
};

/** What people who see or hear little would stumble over, with where it stands. */
export async function obstacles(page: Page, rules = all): Promise<string[]> {
  await settled(page);
  // What is still fading in has the colours of a moment.
  await page.evaluate(async () => {
    const ending = document.getAnimations().filter(({ effect }) => {
      // Animations beneath another page are paused, and never end.
      const isInSight = effect instanceof KeyframeEffect && effect.target?.checkVisibility();
      return isInSight && Number.isFinite(effect.getComputedTiming().endTime);
    });
    await Promise.allSettled(ending.map(({ finished }) => finished));
  });
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(checks);
  const { violations } = await page.evaluate((rules) => window.axe.run(rules), rules);
  return violations.flatMap(({ help, nodes }) => nodes.map(({ html }) => `${help}: ${html}`));
}
