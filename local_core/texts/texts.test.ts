/*
 * Checks that the core's own texts and the calendar's first weekday follow the language set by
 * request, that the texts do so in a freshly loaded core too, and that English stands in where a
 * language has none. Several expected sentences are read from the German JSON itself, so rewording
 * them there doesn't break the tests.
 */
import { expect, it, vi } from 'vitest';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { TestCore } from '../testing/test_core.ts';
import german from './de-DE.json';

const speak = (core: TestCore, languageCode: string, countryCode: string) =>
  core.send('SetAppearanceSetting', { locale: { languageCode, countryCode } });
const signUp = (core: TestCore) =>
  core.send('SignUp', { email: 'guest@nuvex.io', name: 'Me', password: 'secret' });

it('speaks the chosen language from the next request on, and after a restart', async () => {
  const core = await TestCore.start();
  // Nobody waits between them: the first pages are made right behind the choice.
  speak(core, 'de', 'DE');
  signUp(core);
  const workspace = await core.send('ReadCurrentWorkspace');
  expect(workspace.name).toBe(german['My workspace']);
  expect(workspace.views.map(({ name }) => name)).toEqual([german['Getting started']]);

  await core.core.stop();
  // The loaded texts live in a module's variable and would survive the stop. With fresh modules
  // the new core has to load German again, going by the language kept in the store.
  vi.resetModules();
  const anew = await import('../testing/test_core.ts');
  const later = await anew.TestCore.start(undefined, core.host);
  const table = { parentViewId: workspace.id, name: 'Plan', layout: ViewLayoutPB.Grid };
  const { id } = await later.send('CreateView', table);
  const { items } = await later.send('GetFields', { viewId: id });
  expect(items.map(({ name }) => name)).toEqual(['Name', 'Status', 'Datum']);
  await later.send('DuplicateView', { id });
  const { views } = await later.send('ReadCurrentWorkspace');
  expect(views.map(({ name }) => name)).toContain('Plan (Kopie)');
  // Refusals are spoken in the chosen language too. No page has this id.
  await expect(later.send('GetView', { value: 'nothing' })).rejects.toThrow(
    german['This page no longer exists.'],
  );
});

it('begins the week in a new calendar as the language does', async () => {
  const core = await TestCore.start();
  await speak(core, 'de', 'DE');
  await signUp(core);
  const { id: parentViewId } = await core.send('ReadCurrentWorkspace');
  const { id } = await core.send('CreateView', { parentViewId, name: 'Plan', layout: ViewLayoutPB.Calendar });
  // No request has set a first day, so the value is the one a new calendar starts with.
  const setting = await core.send('GetLayoutSetting', { viewId: id, layout: DatabaseLayoutPB.Calendar });
  expect(setting.calendar?.firstDayOfWeek).toBe(1);
});

it('speaks English where it has no texts of a language', async () => {
  const core = await TestCore.start();
  // `speaker` then falls back to the English sentence itself, which is also the key into the
  // texts.
  await speak(core, 'nl', 'NL');
  await signUp(core);
  expect((await core.send('ReadCurrentWorkspace')).name).toBe('My workspace');
});
