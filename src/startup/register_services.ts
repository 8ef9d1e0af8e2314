/*
 * Fills the launch's registry with factories for what depends on the launch context, the cloud
 * setting, the build or the app's own screens. The cloud environment is built in between, so
 * callers have to await the whole before they count on the later services.
 */
import { runApplicationKey } from '~/base/run_application.ts';
import { textOf } from '~/base/text_of.ts';
import { damagedFilesKey } from '~/bridge/damaged_files.ts';
import { logLevel0 } from '~/bridge/log.ts';
import { openInPlaceKey } from '~/platform/links.ts';
import { pictureAccessKey } from '~/platform/pictures/picture_access.ts';
import { authServiceKey } from '~/user/auth/auth_service.ts';
import { CoreAuthService } from '~/user/auth/core_auth_service.ts';
import { buildCloudEnv, cloudEnvKey } from '~/user/cloud/cloud_env.ts';
import { cloudPictureAccess } from '~/user/cloud/picture_access.ts';
import { writeFirstLineKey } from '~/workspace/pages/first_line.ts';
import { PageTypeRegistry, pageTypesKey } from '~/workspace/pages/page_types.tsx';
import { AuthTypePB } from '~proto/user_pb.ts';
import { damagedFiles } from './damaged_store.ts';
import { LaunchRunner, launchRunnerKey } from './launch/launch_runner.ts';
import type { LaunchContext } from './launch/launch_task.ts';
import { openInPlace } from './open_in_place.ts';
import { pageContents, tableFrame } from './page_contents.ts';

/** The services that depend on how and where the app is launched. The others' keys say how to make them. */
export async function registerServices(context: LaunchContext): Promise<void> {
  const { registry } = context;
  // The service is the restart function itself: the factory hands it out and doesn't call it.
  registry.register(runApplicationKey, () => context.restart);
  registry.register(damagedFilesKey, () => damagedFiles);
  registry.register(
    launchRunnerKey,
    () => new LaunchRunner(context),
    (runner) => runner.dispose(),
  );
  // Awaited here, so that its factory can return a finished value. If this rejects, nothing below
  // is registered.
  const cloudEnv = await buildCloudEnv();
  logLevel0(`cloud setting: ${textOf(cloudEnv)}`);
  registry.register(cloudEnvKey, () => cloudEnv);
  if (import.meta.env.VITE_CLOUD_CORE) registry.register(pictureAccessKey, () => cloudPictureAccess);
  registry.register(authServiceKey, () => new CoreAuthService(AuthTypePB.Local));
  // Takes `draw` off its object, so it has to work without `this`, as the arrow function in
  // `Screen` does.
  const contents = new Map([...pageContents].map(([layout, content]) => [layout, content.draw]));
  // The document code is imported when a first line is written, not at the start.
  registry.register(
    writeFirstLineKey,
    () => async (documentId, text) =>
      (await import('~/document/session/write_first_line.ts')).writeFirstLine(documentId, text),
  );
  registry.register(openInPlaceKey, () => openInPlace);
  registry.register(pageTypesKey, () => new PageTypeRegistry(contents, tableFrame.draw));
}
