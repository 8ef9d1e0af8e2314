import { t } from '~/ui_kit/translations/index.ts';
import { LanguageChoices } from './language_choices.tsx';
import { returnToLanguageRow } from './language_group.tsx';
import { PickerPage } from './picker_page.tsx';

/** Chooses the language that the app speaks. */
export const LanguagePickerPage = () => (
  <PickerPage title={t('titleBar.language')}>
    <LanguageChoices beforeChange={returnToLanguageRow} />
  </PickerPage>
);
