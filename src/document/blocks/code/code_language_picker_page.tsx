/*
 * Lists "auto" and the known languages with the current one ticked, and closes the page with the
 * tapped one as its result. The page leaves storing it to whoever opened it.
 */
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { PickerPage } from '~/ui_kit/pickers/picker_page.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { codeLanguages, languageName } from './code_languages.ts';

/** Chooses a programming language, and closes with it. "auto" lets the app find it out. */
export function CodeLanguagePickerPage() {
  const page = usePage<string>();
  // Without a parameter "auto" is ticked. A language that isn't listed ticks none.
  const current = page.parameters.get('language') ?? 'auto';
  return (
    <PickerPage title={t('titleBar.language')}>
      {['auto', ...codeLanguages].map((language) => (
        <NuvexOptionTile.Checkbox
          key={language}
          title={languageName(language)}
          backgroundColor="transparent"
          showTopBorder={false}
          isSelected={language === current}
          onTap={() => void page.close(language)}
        />
      ))}
    </PickerPage>
  );
}
