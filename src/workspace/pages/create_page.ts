import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { callKeyboard } from '~/platform/call_keyboard.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { writeFirstLineKey } from './first_line.ts';
import { pushViewPage } from './push_view_page.ts';

interface NewPage {
  /** A page, or the workspace for the top level. */
  readonly parentViewId: string;
  readonly layout?: ViewLayoutPB;
  /** The place among its siblings; the last one when left out. */
  readonly index?: number;
}

let isMaking = false;

/** Makes a page and opens it. Who taps again before it is there wants that one page. */
export async function createPage({
  parentViewId,
  layout = ViewLayoutPB.Document,
  index,
}: NewPage): Promise<void> {
  if (isMaking) return;
  isMaking = true;
  const unnamed = t('menuAppHeader.defaultNewPageName');
  const endCall = layout === ViewLayoutPB.Document ? callKeyboard(unnamed) : undefined;
  const created = await runCommand(send('CreateView', { parentViewId, layout, index }));
  isMaking = false;
  if (created.kind === 'success') await pushViewPage(created.value);
  const typed = endCall?.();
  // What was typed before the page had a text field, by somebody who has left again.
  if (typed && created.kind === 'success') await services.get(writeFirstLineKey)(created.value.id, typed);
}
