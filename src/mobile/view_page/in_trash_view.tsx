import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './view_page.module.css';

/** Stands in the place of a page that is in the trash. */
export const InTrashView = ({ onRestore }: { onRestore: () => void }) => (
  <div className={css.inTrash}>
    <MobileStateContainer.Info emoji="🗑️" title={t('deletePagePrompt.text')} />
    <RoundedTextButton
      title={t('deletePagePrompt.restore')}
      width={200}
      height={44}
      radius={12}
      onPressed={onRestore}
    />
  </div>
);
