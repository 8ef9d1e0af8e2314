import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { callKeyboard } from '~/platform/call_keyboard.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { writeFirstLineKey } from './first_line.ts';
import { holdFirstWords } from './first_words.ts';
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
  const call = layout === ViewLayoutPB.Document ? callKeyboard(unnamed) : undefined;
  let viewId: string | undefined;
  let typed: string | undefined;
  const release = holdFirstWords(() => ({ text: typed ?? call?.words() ?? '', parentViewId, index, viewId }));
  const created = await runCommand(send('CreateView', { parentViewId, layout, index }));
  isMaking = false;
  if (created.kind === 'failure') {
    // With words, the next start makes the page. Where only that brings the store back, one can type until then.
    if (created.failure.code !== ErrorCode.RocksdbIOError) typed = call?.();
    return;
  }
  viewId = created.value.id;
  await pushViewPage(created.value);
  typed = call?.();
  // What was typed before the page had a text field, by somebody who has left again.
  if (!typed || (await services.get(writeFirstLineKey)(viewId, typed))) release();
}
