/*
 * Exports made-up log files and unpacks the archive that reaches the mocked `saveFile`. Each test
 * chooses the files through `readLogFilesBy` and the outcome through the value that `saved`
 * resolves to, then checks the sentence that comes back.
 */
import { strFromU8, unzipSync } from 'fflate';
import { beforeEach, expect, test, vi } from 'vitest';
import { readLogFilesBy } from '~/bridge/log.ts';
import { saveFile } from '~/platform/files.ts';
import { exportLogFiles } from './export_log_files.ts';

vi.mock('~/platform/files.ts', () => ({ saveFile: vi.fn() }));
const saved = vi.mocked(saveFile);
beforeEach(() => {
  // True stands for a place the person has chosen, for which the export returns no sentence.
  saved.mockReset().mockResolvedValue(true);
});

test('every log file is in the archive, under a name of its own that leads nowhere', async () => {
  // Slashes turn into underscores before doubles are looked for, so only the second 'log.1' gets a
  // number; '.._log.2' and 'a_log.2' already differ.
  const names = ['log.1', 'log.1', '../log.2', 'a\\log.2'];
  readLogFilesBy(async () => names.map((name, index) => new File([`line ${index}`], name)));
  expect(await exportLogFiles()).toBeUndefined();
  saved.mockResolvedValue('downloaded');
  expect(await exportLogFiles()).toBe('“velquist_logs.zip” is saved. Send it with your report.');
  const [name, archive] = saved.mock.lastCall!;
  expect(name).toBe('velquist_logs.zip');
  const entries = Object.entries(unzipSync(new Uint8Array(await archive.arrayBuffer())));
  expect(entries.map(([name, content]) => [name, strFromU8(content)])).toEqual([
    ['log.1', 'line 0'],
    ['log.1 (2)', 'line 1'],
    ['.._log.2', 'line 2'],
    ['a_log.2', 'line 3'],
  ]);
});

test('what keeps the log from being exported is told', async () => {
  readLogFilesBy(async () => []);
  expect(await exportLogFiles()).toBe('There are no log files yet.');
  readLogFilesBy(async () => [new File(['line'], 'log.1')]);
  saved.mockResolvedValue(false);
  expect(await exportLogFiles()).toBe('The file could not be exported.');
  // A read that rejects ends in the same sentence as a save that returns false.
  readLogFilesBy(() => Promise.reject(new Error('The disk is broken')));
  expect(await exportLogFiles()).toBe('The file could not be exported.');
});
