import type { ReactNode } from 'react';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../core/database_controller.ts';
import { useDatabaseState } from '../core/use_database.ts';

interface WhenOpenProps {
  readonly database: DatabaseController;
  readonly children: ReactNode;
}

/** Draws what shows an open view. Until then it is on its way, or says why it can't be opened. */
export function WhenOpen({ database, children }: WhenOpenProps) {
  const loadingState = useDatabaseState(database, (state) => state.loadingState);
  if (loadingState.type === 'loading') return <Waiting />;
  const { successOrFail } = loadingState;
  if (successOrFail.kind === 'success') return children;
  const { msg, code } = successOrFail.failure;
  return (
    <MobileStateContainer.Error
      emoji="😔"
      title={t('error.weAreSorry')}
      description={msg || t('error.loadingViewError')}
      errorMessage={`${code}`}
      onRetry={() => void database.open()}
    />
  );
}
