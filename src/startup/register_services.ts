import { runApplicationKey } from '~/base/run_application.ts';
import { textOf } from '~/base/text_of.ts';
import { logLevel0 } from '~/bridge/log.ts';
import { OpenDatabases, openDatabasesKey } from '~/database/core/open_databases.ts';
import { KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { DocumentAppearanceBloc, documentAppearanceKey } from '~/settings/document_appearance_bloc.ts';
import { NotificationSettingsBloc, notificationSettingsKey } from '~/settings/notification_settings_bloc.ts';
import { authServiceKey } from '~/user/auth/auth_service.ts';
import { makeAuthService } from '~/user/auth/make_auth_service.ts';
import { VelquistCloudDeepLink, velquistCloudDeepLinkKey } from '~/user/auth/velquist_cloud_deep_link.ts';
import { buildCloudEnv, cloudEnvKey } from '~/user/cloud/cloud_env.ts';
import { PageTypeRegistry, pageTypesKey } from '~/workspace/pages/page_types.tsx';
import { ExpandedViews, expandedViewsKey } from '~/workspace/tree/expanded_views.ts';
import { ViewCache, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { LaunchRunner, launchRunnerKey } from './launch/launch_runner.ts';
import type { LaunchContext } from './launch/launch_task.ts';
import { NetworkListener, networkListenerKey } from './network_listener.ts';
import { pageContents } from './page_contents.ts';

/**
 * What all rooms share in one run of the app. Each is made when it is first asked for; a restart
 * disposes and replaces them all.
 */
export async function registerServices(context: LaunchContext): Promise<void> {
  const { registry } = context;
  registry.register(runApplicationKey, () => context.restart);
  registry.register(
    launchRunnerKey,
    () => new LaunchRunner(context),
    (runner) => runner.dispose(),
  );
  registry.register(keyValueStorageKey, () => new KeyValueStorage());
  const cloudEnv = await buildCloudEnv();
  logLevel0(`cloud setting: ${textOf(cloudEnv)}`);
  registry.register(cloudEnvKey, () => cloudEnv);
  if (cloudEnv.authenticatorType === 'velquistCloud') {
    const deepLink = new VelquistCloudDeepLink(({ kind }) => {
      if (kind === 'success') void context.restart();
    });
    registry.register(velquistCloudDeepLinkKey, () => deepLink);
  }
  registry.register(authServiceKey, makeAuthService);
  registry.register(
    documentAppearanceKey,
    () => new DocumentAppearanceBloc(registry.get(keyValueStorageKey)),
    (bloc) => bloc.close(),
  );
  registry.register(
    notificationSettingsKey,
    () => new NotificationSettingsBloc(),
    (bloc) => bloc.close(),
  );
  registry.register(
    networkListenerKey,
    () => new NetworkListener(),
    (listener) => listener.dispose(),
  );
  registry.register(
    viewCacheKey,
    () => new ViewCache(),
    (cache) => cache.dispose(),
  );
  registry.register(
    openDatabasesKey,
    () => new OpenDatabases(),
    (databases) => databases.dispose(),
  );
  registry.register(expandedViewsKey, () => new ExpandedViews());
  registry.register(pageTypesKey, () => {
    const pageTypes = new PageTypeRegistry();
    for (const [layout, content] of pageContents) pageTypes.register(layout, content.draw);
    return pageTypes;
  });
}
