import { makeFailure } from '~/base/result.ts';
import { logError } from '~/bridge/log.ts';
import { saveFile } from '~/platform/files.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { sayLoading } from '~/ui_kit/message_bar/say_loading.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';

/** Gives the person a page as a Markdown file, or says why there is none. */
export async function shareMarkdown(view: View): Promise<void> {
  const failed = makeFailure({ msg: t('settings.files.exportFileFail') });
  const reading = import('./export_markdown.ts')
    .then(({ exportViewAsMarkdown }) => exportViewAsMarkdown(view.id))
    .catch((error) => {
      logError(error);
      return failed;
    });
  // A page may hold long tables.
  const markdown = await sayLoading(reading);
  if (markdown.kind === 'failure') {
    showMessage(markdown.failure.msg);
    return;
  }
  const { text, told, lacksPictures } = markdown.value;
  const file = new Blob([text], { type: 'text/markdown' });
  if (!(await saveFile(`${fileNameOf(viewName(view))}.md`, file))) showMessage(failed.failure.msg);
  else {
    if (lacksPictures) showMessage(t('settings.files.picturesLeftOut'));
    for (const sentence of told) showMessage(sentence);
  }
}

/** Without the signs that some devices don't take in the name of a file. */
export const fileNameOf = (name: string): string =>
  name
    .replace(/[\s\p{Cc}\\/:*?"<>|]+/gu, ' ')
    .replace(/^[\s.]+/, '')
    .slice(0, 80)
    .toWellFormed()
    .trim() || 'page';
