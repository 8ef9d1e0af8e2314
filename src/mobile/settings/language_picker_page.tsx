import { PickerPage } from '~/ui_kit/pickers/picker_page.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { LanguageChoices } from './language_choices.tsx';
import { returnToLanguageRow } from './language_group.tsx';

/** Chooses the language that the app speaks. */
export const LanguagePickerPage = () => (
  <PickerPage title={t('titleBar.language')}>
    <LanguageChoices beforeChange={returnToLanguageRow} />
  </PickerPage>
);
