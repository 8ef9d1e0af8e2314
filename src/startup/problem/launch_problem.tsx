/*
 * Turns the error that ended a launch or a run into a page with fitting ways out. An insecure
 * context is ruled out first, then the two codes with pages of their own; kindOf sorts the rest.
 * Buttons that try again look for a newer version before they call launchAgain.
 */
import { CoreStartError } from '~/bridge/core_initialisation.ts';
import { CoreStart } from '~/bridge/protocol/native_core.ts';
import { canReopen, reopen } from '~/platform/reopening_helps.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { carryOverNext } from '../damaged_store.ts';
import { TryAgainButton } from '../offline/try_again_button.tsx';
import { ExportLogButton } from './export_log_button.tsx';
import { ProblemButton, ProblemPage } from './problem_page.tsx';
import { SaveDamagedButton } from './save_damaged_button.tsx';

/** The core ended in the middle of the run. */
export class CoreLostError extends Error {
  override readonly name = 'CoreLostError';
}

interface LaunchProblemProps {
  error: unknown;
  launchAgain: () => void;
}

/** Says why the app isn't there, and offers what helps. */
export function LaunchProblem({ error, launchAgain }: LaunchProblemProps) {
  // Comes before any look at the error, and offers no button: another launch would meet the same
  // context.
  if (!isSecureContext) return <ProblemPage title={t('start.insecure')} message={t('start.insecureHint')} />;
  const code = error instanceof CoreStartError ? error.code : undefined;
  if (code === CoreStart.TooNew) {
    return (
      <ProblemPage title={t('start.tooNew')} message={t('start.tooNewHint')}>
        <TryAgainButton label={t('start.update')} onTap={launchAgain} />
      </ProblemPage>
    );
  }
  if (code === CoreStart.Damaged) {
    return (
      <ProblemPage title={t('start.damaged')} message={t('start.damagedHint')}>
        <ProblemButton
          label={t('start.carryOver')}
          onTap={() => {
            carryOverNext();
            launchAgain();
          }}
        />
        <SaveDamagedButton />
        <ExportLogButton />
      </ProblemPage>
    );
  }
  // Each kind names two texts: storeFull needs start.storeFull and start.storeFullHint. A new kind
  // needs both.
  const kind = kindOf(error);
  // The browser may have taken the files away from this page. Only a reload helps then, and no restart of the core.
  const beginAnew = async () => ((await canReopen()) ? reopen() : launchAgain());
  return (
    <ProblemPage title={t(`start.${kind}`)} message={t(`start.${kind}Hint`)}>
      <TryAgainButton onTap={kind === 'storeFailed' ? beginAnew : launchAgain} />
      <ExportLogButton />
    </ProblemPage>
  );
}

function kindOf(error: unknown) {
  // Has to come first: this class extends Error alone, so the next check would make it 'failed'.
  if (error instanceof CoreLostError) return 'coreLost';
  if (!(error instanceof CoreStartError)) return 'failed';
  // TooNew and Damaged have returned their pages before; every other code but Full ends as
  // storeFailed.
  return error.code === CoreStart.Full ? 'storeFull' : 'storeFailed';
}
