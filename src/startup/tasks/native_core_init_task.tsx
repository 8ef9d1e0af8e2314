/*
 * Starts the core when several tabs may want the same store, and can carry over what a damaged
 * store still holds. The core gets its settings together with callbacks for waiting its turn and
 * for carrying over, and pages about either go to the screen through #show. Requests are sent only
 * after the start, to find out which message fits the result.
 */
import type { ReactNode } from 'react';
import { initNativeSdk } from '~/bridge/core_initialisation.ts';
import { send } from '~/bridge/dispatch.ts';
import { getDeviceId } from '~/platform/device_id.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { authenticatorTypes } from '~/user/cloud/authenticator_type.ts';
import { cloudEnvKey } from '~/user/cloud/cloud_env.ts';
import { runningCore } from '../core_worker.ts';
import { takeCarryOver } from '../damaged_store.ts';
import { dataFolder, supportFolder } from '../data_folder.ts';
import type { LaunchContext, LaunchTask } from '../launch/launch_task.ts';
import { storeTurn } from '../launch/store_turn.ts';
import { OpenElsewhere } from '../problem/open_elsewhere.tsx';
import { ProblemPage } from '../problem/problem_page.tsx';

/** Starts the core on the data folder, once no other tab has it. The tasks that follow may send requests. */
export class NativeCoreInitTask implements LaunchTask {
  /**
   * This task comes before RootUiTask in the launch, so it needs its own way to put a page on the
   * screen.
   */
  readonly #show: (content: ReactNode) => void;

  constructor(show: (content: ReactNode) => void) {
    this.#show = show;
  }

  async initialize({ registry, configuration }: LaunchContext): Promise<void> {
    const { authenticatorType, supabaseConfig, velquistCloudConfig } = registry.get(cloudEnvKey);
    const core = runningCore();
    await storeTurn.keepPromise(core);
    // The text has two uses: its presence makes this launch a carry-over, and it is the message at
    // the end if pages came through. Without it, the start is an ordinary one.
    const toldWhenCarriedOver = takeCarryOver();
    if (toldWhenCarriedOver) {
      this.#show(<ProblemPage title={t('start.carryingOver')} message={t('start.carryingOverHint')} />);
    }
    // The first callback shows OpenElsewhere if storeTurn calls for it during the wait. The second
    // is undefined on an ordinary launch, so core.carryOver is only within reach when there is
    // something to tell about it.
    await initNativeSdk(
      core,
      {
        root: supportFolder,
        app_version: configuration.version,
        custom_app_path: dataFolder(),
        origin_app_path: dataFolder(),
        device_id: await getDeviceId(),
        authenticator_type: authenticatorTypes.indexOf(authenticatorType),
        supabase_config: supabaseConfig,
        velquist_cloud_config: velquistCloudConfig,
        envs: configuration.environment,
      },
      (json) => storeTurn.wait(core, json, (elsewhere) => this.#show(<OpenElsewhere {...elsewhere} />)),
      toldWhenCarriedOver ? (json) => core.carryOver(json) : undefined,
    );
    // The turn begins only once the core has started; if the start throws, this line isn't
    // reached.
    storeTurn.begin();
    if (!toldWhenCarriedOver) return;
    // hasPages sends a request, so it has to come after the start of the core.
    const told = (await hasPages()) ? toldWhenCarriedOver : t('start.nothingCarriedOver');
    showMessage(told, { lines: 6, duration: 20_000 });
  }
}

/** Whether the rescued store has any pages. If nothing was readable, it may not even have a user. */
async function hasPages(): Promise<boolean> {
  // A failed answer counts as no pages, and so does a workspace with an empty list of views. Both
  // lead to the message that nothing was carried over.
  const workspace = await send('ReadCurrentWorkspace');
  return workspace.kind === 'success' && workspace.value.views.length > 0;
}
