import { isUnsavedLeft, takeUpUnsaved } from '~/bridge/unsaved/unsaved.ts';
import type { LaunchTask } from '../launch/launch_task.ts';

/** Who can store what is left of each kind. Their programs are loaded when there is something. */
const takers: Readonly<Record<string, () => Promise<(unsaved: never) => Promise<boolean>>>> = {
  text: async () => (await import('~/bridge/unsaved/take_up_text.ts')).takeUpText,
  document: async () => (await import('~/document/session/take_up_document.ts')).takeUpDocument,
};

/** Stores what was typed right before an earlier page ended, before any screen reads the old text. */
export class TakeUpUnsavedTask implements LaunchTask {
  async initialize(): Promise<void> {
    if (!isUnsavedLeft()) return;
    await takeUpUnsaved(async (unsaved) => {
      const taker = await takers[unsaved.kind]?.();
      return taker ? taker(unsaved as never) : false;
    });
  }
}
