import { useEffect, useLayoutEffect } from 'react';
import { useStore } from '~/base/react.ts';
import { completeLocale } from '~/base/writing/writing_locale.ts';
import { keepChosen } from '~/platform/keep_chosen.ts';
import type { AppearanceSettings } from '~/settings/appearance_settings.ts';
import { StackHost } from '~/ui_kit/stack/stack_host.tsx';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { fontFiles } from '~/ui_kit/theme/font_style.ts';
import { rememberTheme } from './remembered_theme.ts';
import { routeTable } from './route_table.tsx';
import { dressSystemBars } from './system_bars.ts';

/** Its texts, what reads its days, and the names of emojis in it: the build names them like this. */
function languageFiles(locale: string): string[] {
  const { language } = completeLocale(locale);
  return [`language-${locale}`, `language-days-${language}`, `language-emojis-${language}`];
}

/** The outermost element of a run: it dresses the app as the settings say, and holds everything that is open. */
export function ApplicationRoot({ appearance }: { appearance: AppearanceSettings }) {
  const { appTheme, themeMode, font, monospaceFont, layoutDirection, locale } = useStore(appearance);
  useLayoutEffect(() => {
    applyTheme(appTheme, themeMode, { font, monospaceFont });
    rememberTheme(appTheme, themeMode);
    dressSystemBars(appTheme, themeMode);
  }, [appTheme, themeMode, font, monospaceFont]);
  useLayoutEffect(() => {
    document.documentElement.dir = layoutDirection === 'rtlLayout' ? 'rtl' : 'ltr';
  }, [layoutDirection]);
  useEffect(() => {
    void keepChosen([...languageFiles(locale), fontFiles(font)]);
  }, [locale, font]);
  // A change of the language draws every text anew; the open pages stay.
  return <StackHost key={locale} table={routeTable} />;
}
