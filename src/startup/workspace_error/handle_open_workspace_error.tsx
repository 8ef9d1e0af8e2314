import { fromBinary } from '@bufbuild/protobuf';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';
import { UserFolderPBSchema } from '~proto/folder_pb.ts';
import { ExportLogButton } from '../problem/export_log_button.tsx';
import { ProblemButton, ProblemPage } from '../problem/problem_page.tsx';
import { Screen } from '../screen.tsx';

const workspaceError = new Screen(
  async () => (await import('./workspace_error_screen.tsx')).WorkspaceErrorScreen,
);

/**
 * Shows why somebody can't get to their pages. A workspace that can't be read has a screen of its own,
 * with ways out; after anything else, they can try again. Nobody is signed out by an error.
 */
export async function handleOpenWorkspaceError(error: NuvexError, tryAgain: () => void): Promise<void> {
  logRefusal(error);
  if (error.code === ErrorCode.WorkspaceDataNotSync) {
    const userFolder = fromBinary(UserFolderPBSchema, error.payload);
    await pushForResult(() => workspaceError.draw({ userFolder, error }), { motion: 'fade' });
    return;
  }
  const wantsRetry = await pushForResult<boolean>(() => <OpenFailed message={error.msg} />, {
    motion: 'fade',
  });
  if (wantsRetry) tryAgain();
}

function OpenFailed({ message }: { message: string }) {
  const { close } = usePage<boolean>();
  return (
    <ProblemPage title={t('start.openFailed')} message={message}>
      <ProblemButton label={t('button.tryAgain')} onTap={() => close(true)} />
      <ExportLogButton />
    </ProblemPage>
  );
}
