import { useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { chooseFont } from '~/settings/choose_font.ts';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { useIsNear } from '~/ui_kit/elements/use_is_near.ts';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { MobileSearchField } from '~/ui_kit/pickers/mobile_search_field.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { findFonts } from '~/ui_kit/theme/font_catalogue.ts';
import { fontFamilies } from '~/ui_kit/theme/font_style.ts';
import { t } from '~/ui_kit/translations/index.ts';
import css from './picker_page.module.css';

/** Chooses the font of the app. With `font` in its address that of some words: it then closes with the chosen one. */
export function FontPickerPage() {
  const page = usePage<string>();
  const ofWords = page.parameters.get('font');
  const ofApp = useStore(services.get(appearanceSettingsKey), ({ font }) => font);
  const current = ofWords ?? ofApp;
  const [searched, setSearched] = useState('');
  const choose = async (family: string) => {
    await page.close(family);
    if (ofWords === null && family !== ofApp) await chooseFont(family);
  };
  return (
    <main className={css.page}>
      <NuvexAppBar titleText={t('titleBar.font')} />
      <div className={css.search}>
        <MobileSearchField onChanged={setSearched} />
      </div>
      <div className={css.choices}>
        <ChoiceGroup label={t('titleBar.font')}>
          {findFonts(searched).map((family) => (
            <FontTile
              key={family}
              family={family}
              isSelected={family === current}
              onTap={() => void choose(family)}
            />
          ))}
        </ChoiceGroup>
      </div>
    </main>
  );
}

interface FontTileProps {
  family: string;
  isSelected: boolean;
  onTap: () => void;
}

/** Shows the font in itself, once it is in sight: only then its file comes. */
function FontTile({ family, isSelected, onTap }: FontTileProps) {
  const place = useRef<HTMLDivElement>(null);
  const isInSight = useIsNear(place, '0px');
  return (
    <div ref={place}>
      <NuvexOptionTile.Checkbox
        title={family}
        fontFamily={isInSight ? fontFamilies(family) : undefined}
        backgroundColor="transparent"
        showTopBorder={false}
        isSelected={isSelected}
        onTap={onTap}
      />
    </div>
  );
}
