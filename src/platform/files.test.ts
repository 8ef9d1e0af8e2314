/*
 * Checks what `saveFile` answers for each way that sharing can end, and in which order it shares
 * and offers.
 */
import { expect, it, vi } from 'vitest';
import { offerFilesBy, saveFile } from './files.ts';

it('hands a file over from an iPhone’s home screen, with a button where it took too long', async () => {
  const outcomes: (string | undefined)[] = [];
  const steps: string[] = [];
  // Each call uses up one outcome; with none left, sharing succeeds.
  const share = async ({ files }: { files: readonly File[] }) => {
    steps.push(`share ${files[0]!.name}`);
    const outcome = outcomes.shift();
    if (outcome) throw new DOMException('', outcome);
  };
  vi.stubGlobal('navigator', { standalone: true, canShare: () => true, share });
  let isWanted = true;
  offerFilesBy(async (name) => {
    steps.push(`offer ${name}`);
    return isWanted;
  });
  const save = async (...outcomesOfSharing: string[]) => {
    outcomes.push(...outcomesOfSharing);
    // The items are evaluated in order, so saving has ended before the steps are taken out and
    // emptied for the next call.
    return [await saveFile('Plan.md', new Blob(['# Plan'])), ...steps.splice(0)];
  };
  const [shared, offered] = ['share Plan.md', 'offer Plan.md'];
  expect(await save()).toEqual([true, shared]);
  // Who closes the phone's question has had no failure.
  expect(await save('AbortError')).toEqual([true, shared]);
  // The refusal is used up by the first try, so the one after the accepted offer succeeds.
  expect(await save('NotAllowedError')).toEqual([true, shared, offered, shared]);
  expect(await save('DataError')).toEqual([false, shared]);
  isWanted = false;
  expect(await save('NotAllowedError')).toEqual([true, shared, offered]);
});
