/*
 * Lists the fonts that match the searched text and lets one be chosen. A choice goes in order: the
 * font is brought, the page closes with it, and the setting of the app changes if the page was
 * opened for that. A tile draws its name in its own font once it is in sight.
 */
import { useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { chooseFont } from '~/settings/choose_font.ts';
import { useIsNear } from '~/ui_kit/elements/use_is_near.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { PickerPage } from '~/ui_kit/pickers/picker_page.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { findFonts } from '~/ui_kit/theme/font_catalogue.ts';
import { fontFamilies } from '~/ui_kit/theme/font_style.ts';
import { bringFont } from '~/ui_kit/theme/load_fonts.ts';
import { t } from '~/ui_kit/translations/index.ts';

/** Chooses the font of the app. With `font` in its address that of some words: it then closes with the chosen one. */
export function FontPickerPage() {
  const page = usePage<string>();
  // Only null means that the font of the app is chosen. An empty `font` still stands for that of
  // words, and current is then '' and not the font of the app.
  const ofWords = page.parameters.get('font');
  const ofApp = useStore(services.get(appearanceSettingsKey), ({ font }) => font);
  const current = ofWords ?? ofApp;
  const [searched, setSearched] = useState('');
  const found = findFonts(searched);
  const choose = async (family: string) => {
    // A font that can't be brought leaves the page open with a message, so that another can be
    // chosen; nothing is stored or handed back.
    if (!(await bringFont(family)))
      return showMessage(t('settings.appearance.fontFamily.notLoaded'), { lines: 3 });
    await page.close(family);
    // Choosing the font that the app already has closes the page without touching the setting.
    if (ofWords === null && family !== ofApp) await chooseFont(family);
  };
  return (
    <PickerPage title={t('titleBar.font')} onSearched={setSearched} isNothingFound={found.length === 0}>
      {found.map((family) => (
        <FontTile
          key={family}
          family={family}
          isSelected={family === current}
          onTap={() => void choose(family)}
        />
      ))}
    </PickerPage>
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
  // Until this is true the tile gets no font of its own. A long list would otherwise ask for the
  // fonts of all its tiles at once.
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
