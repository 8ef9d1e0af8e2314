import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { memoryPreferences } from '~/platform/testing/memory_preferences.ts';
import { setCurrentStack } from '~/ui_kit/stack/current_stack.ts';
import type { PageStack } from '~/ui_kit/stack/page_stack.ts';
import { CoreInMemory } from '~/user/testing/core_in_memory.ts';
import { AuthTypePB } from '~proto/user_pb.ts';

/** A fresh workspace in a core in memory, with the workspace's services, and a stack that keeps what is opened. */
export class WorkspaceInMemory {
  /** The addresses of the open pages, each with the way to close it. */
  readonly pages: { readonly address: string; readonly close: () => void }[] = [];

  readonly core: CoreInMemory;
  readonly id: string;

  private constructor(core: CoreInMemory, id: string) {
    this.core = core;
    this.id = id;
  }

  static async start(): Promise<WorkspaceInMemory> {
    await services.reset();
    const core = await CoreInMemory.start();
    services.register(keyValueStorageKey, () => new KeyValueStorage(memoryPreferences()));
    const email = 'ada@example.com';
    await send('SignUp', { name: 'Ada', email, password: 'secret', authType: AuthTypePB.Local });
    const setting = await send('GetCurrentWorkspaceSetting');
    const workspace = new WorkspaceInMemory(
      core,
      setting.kind === 'success' ? setting.value.workspaceId : '',
    );
    setCurrentStack({ push: workspace.#push } as unknown as PageStack);
    return workspace;
  }

  readonly #push = (address: string) => ({
    result: new Promise<void>((close) => this.pages.push({ address, close })),
  });
}

/** Everything that was asked before is answered, what the answers led to as well. */
export async function settled(): Promise<void> {
  for (let round = 0; round < 3; round++) await send('GetUserProfile');
}
