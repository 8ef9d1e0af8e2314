/*
 * Writes three sentences with a reminder each, two that are due and one for next month, and then
 * visits the lists where they turn up. The due ones fill the inbox, where one is marked as read to
 * tell the two filters apart, and the later one fills the list of what is to come.
 */
import type { Visit } from './visit.ts';

/** What has come due, and what is still to come. */
export async function reminders(visit: Visit): Promise<void> {
  const { page, words } = visit;
  const tab = (name: string) => page.getByRole('tab', { name, exact: true });
  const { datePicker, notificationHub } = words;
  // Looked up anew on each use, so it means whichever dialog is on top at that moment, not one
  // that is open now.
  const sheet = page.getByRole('dialog').last();
  await visit.start();
  await visit.newPage(visit.write('Around the house', 'شؤون البيت'));
  const remind = async (sentence: string, isLater: boolean) => {
    await page.keyboard.type(sentence);
    await visit.press(words.button.add);
    await visit.press(visit.button(words.document.plugins.date, sheet));
    // The date just added is the last button in the text with a digit in its name.
    await visit.press(page.getByRole('article').getByRole('button', { name: /\d/ }).last());
    await sheet.waitFor();
    if (isLater) {
      // The 15th of next month is ahead whatever today is.
      await visit.press(words.calendar.navigation.nextMonth);
      // Days in an inert part can't be pressed and are left out. The number may be in Latin or
      // Arabic digits.
      await visit.press(sheet.locator('button:not([inert] *)', { hasText: /^(15|١٥)$/ }).first());
    }
    await visit.press(sheet.getByRole('button', { name: new RegExp(`^${datePicker.reminderLabel}`) }));
    await visit.press(page.getByRole('radio').nth(2));
    await visit.close();
    // Starts a new line for the next sentence.
    await page.keyboard.press('Enter');
  };
  await remind(
    visit.write('Call the plumber about the dripping kitchen tap ', 'اتصل بالسباك بخصوص صنبور المطبخ '),
    false,
  );
  await remind(visit.write('Take the books back ', 'أعد الكتب '), false);
  await remind(visit.write('Sweep the chimney ', 'نظف المدخنة '), true);
  await visit.goBack();
  await visit.look('home, a reminder is due');
  await visit.press(tab(words.tabs.notifications));
  await visit.look('inbox');
  await visit.press(words.reminderNotification.tooltipMarkRead);
  await visit.look('inbox, one is read');
  await visit.press(notificationHub.actions.showUnreads);
  await visit.look('unread ones');
  await visit.press(notificationHub.actions.showAll);
  await visit.press(tab(notificationHub.tabs.upcoming));
  await visit.look('upcoming');
}
