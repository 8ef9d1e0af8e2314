import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';
import { t } from '../translations/index.ts';
import { MobileStateContainer } from './mobile_state_container.tsx';

interface LoadFailureProps {
  failure: NuvexError;
  onRetry: () => void;
}

/** Stands in the place of pages that couldn't be read, and says why. */
export const LoadFailure = ({ failure, onRetry }: LoadFailureProps) => (
  <MobileStateContainer.Error
    emoji="😔"
    title={t('error.weAreSorry')}
    description={failure.msg || t('error.loadingViewError')}
    errorMessage={failure.msg || `${failure.code}`}
    onRetry={failure.code === ErrorCode.RecordNotFound ? undefined : onRetry}
  />
);
