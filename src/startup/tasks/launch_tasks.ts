import type { ReactNode } from 'react';
import type { LaunchTask } from '../launch/launch_task.ts';
import { AccountTask } from './account_task.ts';
import { AppInfoTask } from './app_info_task.ts';
import { CloudAuthStateTask } from './cloud_auth_state_task.ts';
import { DeepLinkTask } from './deep_link_task.ts';
import { NativeCoreInitTask } from './native_core_init_task.tsx';
import { NetworkStateTask } from './network_state_task.ts';
import { PlatformErrorCatcherTask } from './platform_error_catcher_task.ts';
import { RootUiTask } from './root_ui_task.tsx';
import { WatchStoreTask } from './watch_store_task.ts';

/** All steps of a launch, in their order. */
export const launchTasks = (show: (content: ReactNode) => void): readonly LaunchTask[] => [
  new PlatformErrorCatcherTask(),
  new NativeCoreInitTask(show),
  ...(import.meta.env.VITE_CLOUD_CORE ? [new AccountTask()] : []),
  new AppInfoTask(),
  new NetworkStateTask(),
  ...(import.meta.env.VITE_CLOUD_CORE ? [new CloudAuthStateTask()] : []),
  new RootUiTask(show),
  ...(import.meta.env.VITE_CLOUD_CORE ? [new DeepLinkTask()] : []),
  new WatchStoreTask(),
];
