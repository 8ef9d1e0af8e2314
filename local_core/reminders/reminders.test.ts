/*
 * Tests that reminders keep their order, belong to one person each and hold any text. The requests
 * go through a whole core, so the handlers, the encoding of records and the table are tested
 * together.
 */
import { expect, it } from 'vitest';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { TestCore } from '../testing/test_core.ts';

it('keeps reminders in the order of their creation', async () => {
  let core = await TestCore.withGuest();
  const titles = async () => (await core.send('GetAllReminders')).items.map(({ title }) => title);
  await core.send('CreateReminder', { id: 'a', title: 'A', meta: { block: 'b1' } });
  await core.send('CreateReminder', { id: 'b', title: 'B' });
  // Creating "a" again replaces its record but keeps its place, so "A2" still comes first.
  await core.send('CreateReminder', { id: 'a', title: 'A2' });
  expect(await titles()).toEqual(['A2', 'B']);

  await core.send('UpdateReminder', { id: 'b', title: 'B2', isAck: true });
  // After reopening, the list can only come from what was stored.
  core = await core.reopen();
  expect((await core.send('GetAllReminders')).items[1]).toMatchObject({ title: 'B2', isAck: true, meta: {} });

  await core.send('RemoveReminder', { id: 'a' });
  // Removing what is already gone is no error, unlike updating it.
  await core.send('RemoveReminder', { id: 'a' });
  expect(await core.codeOf(core.send('UpdateReminder', { id: 'a' }))).toBe(ErrorCode.RecordNotFound);
  expect(await titles()).toEqual(['B2']);
  expect(core.takeNotifications()).toEqual([]);
});

it('leaves other people’s reminders alone', async () => {
  const core = await TestCore.withGuest();
  await core.send('CreateReminder', { id: 'a' });
  await core.send('SignUp', { email: 'ben@nuvex.io', name: 'Ben', password: 'secret' });
  expect((await core.send('GetAllReminders')).items).toEqual([]);
  // The same id under another person is a second row, so removing it must leave the guest's one.
  await core.send('CreateReminder', { id: 'a' });
  await core.send('RemoveReminder', { id: 'a' });
  expect(core.core.store!.value('SELECT count(*) FROM reminders')).toBe(1);
});

it('takes long texts and letters of any kind', async () => {
  const core = await TestCore.withGuest();
  const titles = ['é'.repeat(4000), '👩‍👩‍👧 \0 "; DROP TABLE reminders', ''];
  for (const [id, title] of titles.entries()) await core.send('CreateReminder', { id: `${id}`, title });
  const { items } = await core.send('GetAllReminders');
  expect(items.map(({ title }) => title)).toEqual(titles);
});
