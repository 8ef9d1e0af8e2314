import { ServiceKey } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { listen } from '~/bridge/notifications.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import type { CloudSettingPB } from '~proto/cloud_pb.ts';

/** How the core keeps the person's pages in the cloud. Undefined until it has said so. */
export class CloudConfig extends Store<CloudSettingPB | undefined> {
  readonly dispose: () => void;

  constructor() {
    super(undefined);
    this.dispose = listen('user_cloud_config', { DidUpdateCloudConfig: (result) => this.#receive(result) });
  }

  readonly load = async (): Promise<CoreResult<CloudSettingPB>> =>
    this.#receive(await send('GetCloudConfig'));

  /** Shows once the core reports it; a refusal is told. */
  change(change: { enableSync: boolean } | { enableEncrypt: true }): Promise<CoreResult<void>> {
    return runCommand(send('SetCloudConfig', change));
  }

  #receive(result: CoreResult<CloudSettingPB>): CoreResult<CloudSettingPB> {
    if (result.kind === 'failure') logRefusal(result.failure);
    else this.emit(result.value);
    return result;
  }
}

export const cloudConfigKey = new ServiceKey<CloudConfig>('CloudConfig', {
  make: () => new CloudConfig(),
  dispose: (config) => config.dispose(),
});
