import { expect, it, vi } from 'vitest';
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
  vi.resetModules();
  const anew = await import('../testing/test_core.ts');
  const later = await anew.TestCore.start(undefined, core.host);
  const table = { parentViewId: workspace.id, name: 'Plan', layout: ViewLayoutPB.Grid };
  const { id } = await later.send('CreateView', table);
  const { items } = await later.send('GetFields', { viewId: id });
  expect(items.map(({ name }) => name)).toEqual(['Name', 'Status', 'Datum']);
  await expect(later.send('GetView', { value: 'nothing' })).rejects.toThrow(
    german['This page no longer exists.'],
  );
});

it('speaks English where it has no texts of a language', async () => {
  const core = await TestCore.start();
  await speak(core, 'hin', '');
  await signUp(core);
  expect((await core.send('ReadCurrentWorkspace')).name).toBe('My workspace');
});
