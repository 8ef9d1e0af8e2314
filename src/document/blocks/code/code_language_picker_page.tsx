import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import css from './code_language_picker_page.module.css';
import { codeLanguages, languageName } from './code_languages.ts';

/** Chooses a programming language, and closes with it. "auto" lets the app find it out. */
export function CodeLanguagePickerPage() {
  const page = usePage<string>();
  return (
    <main className={css.page}>
      <NuvexAppBar titleText={t('titleBar.language')} />
      <ul className={css.languages}>
        {['auto', ...codeLanguages].map((language) => (
          <li key={language}>
            <TapArea className={css.language} pressReach={10} onTap={() => page.close(language)}>
              <StyledText fontSize={16} overflow="ellipsis">
                {languageName(language)}
              </StyledText>
            </TapArea>
          </li>
        ))}
      </ul>
    </main>
  );
}
