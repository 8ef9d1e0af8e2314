import type { ReactNode } from 'react';
import { useLoading, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { LoadFailure } from '~/ui_kit/state_container/load_failure.tsx';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { trashKey } from '~/workspace/lists/trash.ts';
import type { TrashPB } from '~proto/folder_pb.ts';

interface TrashOnScreen {
  readonly objects: readonly TrashPB[];
  /** Stands in the place of the pages while there are none, and says why. */
  readonly whenEmpty: ReactNode;
}

/** What is in the trash, read once for the page that shows it. */
export function useTrash(): TrashOnScreen {
  const trash = services.get(trashKey);
  const objects = useStore(trash);
  const [loaded, loadAgain] = useLoading(trash.load);
  if (objects.length > 0) return { objects, whenEmpty: null };
  if (!loaded) return { objects, whenEmpty: <Waiting /> };
  if (loaded.kind === 'failure') {
    return { objects, whenEmpty: <LoadFailure failure={loaded.failure} onRetry={loadAgain} /> };
  }
  const whenEmpty = (
    <MobileStateContainer.Info
      emoji="🗑️"
      title={t('trash.mobile.empty')}
      description={t('trash.mobile.emptyDescription')}
    />
  );
  return { objects, whenEmpty };
}
