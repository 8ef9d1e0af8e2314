/*
 * Turns a failure into an error page with translated words for the person, a fixed English title
 * for the report and the failure's own message, and leaves the retry to its caller.
 */
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { NuvexError } from '~proto/envelope_pb.ts';

interface WorkspaceFailedToLoadPageProps {
  failure: NuvexError;
  onRetry: () => void;
}

/** Stands where the pages of the current workspace would be. */
export const WorkspaceFailedToLoadPage = ({ failure, onRetry }: WorkspaceFailedToLoadPageProps) => (
  <MobileStateContainer.Error
    emoji="😔"
    title={t('error.weAreSorry')}
    description={t('workspace.failedToLoad')}
    reportTitle="[Bug] Workspace failed to load"
    errorMessage={failure.msg}
    onRetry={onRetry}
  />
);
