/*
 * Follows a reminder from the moment it is set until it leads back to its row, on a clock that the
 * test moves by hand. Both tests set the same reminder at 8:30 and then jump 31 minutes, to 9:01,
 * just past the hour when it is due. One phone may show notifications, so its service worker is
 * asked what is shown; the other may not, and the reminder is looked for in the inbox. What has to
 * be in place before the app loads comes before chooseReminder, since that opens the app.
 */
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { wholeBrowser } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

const address = inject('address');
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });

/** Half past eight on a Wednesday: a table's first row gets that day and a reminder for nine. */
async function chooseReminder(page: Page): Promise<void> {
  // The clock comes before the page, so that the app's timers run on it from the start.
  await page.clock.install({ time: new Date('2026-09-16T08:30:00') });
  await page.goto(address);
  await button(page, 'Add a page inside').first().tap();
  await button(page, 'Grid').tap();
  await page.getByRole('row').nth(1).getByRole('gridcell').nth(2).tap();
  // Days in an inert part take no tap and are left out. The anchors keep 16 from matching inside a
  // longer text.
  await page.locator('[role="dialog"] button:not([inert] *)', { hasText: /^16$/ }).tap();
  await button(page, /^Reminder/).tap();
  await page.getByRole('radio', { name: 'On the day' }).tap();
  await page.getByLabel('This date has a reminder').waitFor({ state: 'attached' });
}

/**
 * Notes when the phone has shown something outside of the app. Whoever asks Chromium for its notifications before
 * makes it forget the one that is on its way.
 */
const watchNotices = (page: Page) =>
  page.addInitScript(() => {
    const { prototype } = ServiceWorkerRegistration;
    const { showNotification } = prototype;
    // The mark is set only after the real call has resolved, so whoever waits for
    // data-has-notified can then ask for the titles without losing one.
    prototype.showNotification = async function (...notice) {
      await showNotification.apply(this, notice);
      document.documentElement.dataset.hasNotified = '';
    };
  });

/** The titles of what the phone shows outside of the app. */
const shown = (page: Page) =>
  page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    return (await registration.getNotifications()).map(({ title }) => title);
  });

test('a reminder shows when it is due, once, and a tap on it leads to its row', async () => {
  const phone = await phoneAtHome({ ...wholeBrowser, permissions: ['notifications'] });
  const { page, context } = phone;
  await watchNotices(page);
  await chooseReminder(page);
  await page.keyboard.press('Escape');
  await settled(page);
  expect(await shown(page)).toEqual([]);
  await page.clock.fastForward('31:00');
  await page.locator('[data-has-notified]').waitFor();
  expect(await shown(page)).toEqual(['Reminder']);

  // No tap in the page reaches a notification, so the event is dispatched inside the worker. A
  // plain Event has neither a notification nor waitUntil, hence both are added to it.
  await context.serviceWorkers()[0]!.evaluate(async () => {
    const worker = self as unknown as { registration: ServiceWorkerRegistration } & EventTarget;
    const [notification] = await worker.registration.getNotifications();
    const event = new Event('notificationclick');
    worker.dispatchEvent(Object.assign(event, { notification, waitUntil: () => {} }));
  });
  await page.waitForURL(/MobileRowDetailPage/);
  await settled(page);
  await page.goto(`${address}/notifications`);
  await button(page, 'Mark as unread').tap();
  await button(page, 'Mark all as read').tap();
  await tab(page, 'Upcoming').tap();
  await page.getByText('Nothing planned').waitFor();
  await page.clock.fastForward('05:00');
  await settled(page);
  // It is past 9:06 by now. An empty list means that the first notice is gone and that no second
  // one came.
  expect(await shown(page)).toEqual([]);
  await phone.throwAway();
});

test('who refuses notifications is told so, and finds the reminder in the inbox', async () => {
  const phone = await phoneAtHome();
  const { page } = phone;
  await chooseReminder(page);
  await page
    .getByText(/may not notify you/)
    .first()
    .waitFor();
  await page.keyboard.press('Escape');
  await settled(page);
  await page.clock.fastForward('31:00');
  await page.goto(`${address}/notifications`);
  await button(page, /^Reminder, Sep 16, 2026/).tap();
  await page.waitForURL(/MobileRowDetailPage/);
  await phone.throwAway();
});
