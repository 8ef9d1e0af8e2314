import { makeSuccess } from '~/base/result.ts';
import { ServiceKey } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { listen } from '~/bridge/notifications.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { TrashPB } from '~proto/folder_pb.ts';

/** What is in the trash. What was deleted last comes first. */
export class Trash extends Store<readonly TrashPB[]> {
  readonly dispose: () => void;

  constructor() {
    super([]);
    this.dispose = listen('trash', {
      DidUpdateTrash: (result) => {
        if (result.kind === 'failure') logRefusal(result.failure);
        else this.emit(result.value.items);
      },
    });
  }

  readonly load = async (): Promise<CoreResult<void>> => {
    const answer = await send('ListTrashItems');
    if (answer.kind === 'failure') return answer;
    this.emit(answer.value.items);
    return makeSuccess(undefined);
  };
}

export const trashKey = new ServiceKey<Trash>('Trash', {
  make: () => new Trash(),
  dispose: (trash) => trash.dispose(),
});

/** Functions, by the pages' ids, that close the message that a page is in the trash. Called once it is restored. */
const said = new Map<string, () => void>();

export function sayIsTrashed(id: string, name: string): void {
  const onClose = () => void said.delete(id);
  said.set(id, showMessage(t('trash.mobile.isTrashed', { name }), { onClose }));
}

// What can be done with pages in the trash. It shows when the core has done it; a refusal is told.

export async function restorePage(id: string): Promise<CoreResult<void>> {
  const restored = await runCommand(send('RestoreTrashItem', { id }));
  if (restored.kind === 'success') said.get(id)?.();
  return restored;
}

export const deletePageForGood = (id: string): Promise<CoreResult<void>> =>
  runCommand(send('PermanentlyDeleteTrashItem', { items: [{ id }] }));

export async function restoreAllPages(): Promise<CoreResult<void>> {
  const restored = await runCommand(send('RecoverAllTrashItems'));
  if (restored.kind === 'success') for (const takeBack of [...said.values()]) takeBack();
  return restored;
}

export const emptyTrash = (): Promise<CoreResult<void>> => runCommand(send('PermanentlyDeleteAllTrashItem'));
