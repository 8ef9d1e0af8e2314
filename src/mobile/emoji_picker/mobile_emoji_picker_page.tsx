import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { type EmojiPickerResult, IconPicker } from '~/ui_kit/emoji/icon_picker.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import css from './emoji_picker.module.css';

/** Chooses an emoji for a page, a block or a person, and closes with it. */
export function MobileEmojiPickerPage() {
  const page = usePage<EmojiPickerResult>();
  return (
    <main className={css.page}>
      <NuvexAppBar titleText={page.parameters.get('title') ?? t('titleBar.pageIcon')} />
      <div className={css.picker}>
        <IconPicker canRemove={page.parameters.has('removable')} onSelected={page.close} />
      </div>
    </main>
  );
}
