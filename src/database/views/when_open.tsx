import type { ReactNode } from 'react';
import { useStore } from '~/base/react.ts';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { LoadFailure } from '~/ui_kit/state_container/load_failure.tsx';
import type { DatabaseController } from '../core/database_controller.ts';

interface WhenOpenProps {
  readonly database: DatabaseController;
  readonly children: ReactNode;
}

/** Draws what shows an open view. Until then it says that the view is on its way, or why it can't be opened. */
export function WhenOpen({ database, children }: WhenOpenProps) {
  const loadingState = useStore(database, (state) => state.loadingState);
  if (loadingState.type === 'loading') return <Waiting />;
  const { successOrFail } = loadingState;
  if (successOrFail.kind === 'success') return children;
  return <LoadFailure failure={successOrFail.failure} onRetry={() => void database.open()} />;
}
