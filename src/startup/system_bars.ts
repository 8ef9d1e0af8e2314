import { cssColor } from '~/base/color_text.ts';
import { isPackaged } from '~/platform/packaged.ts';
import type { ThemeMode } from '~/ui_kit/theme/apply_theme.ts';
import type { AppTheme } from '~/ui_kit/theme/color_scheme.ts';

/** Lets the phone's own bars go on in the colour of the page, with icons that can be read on it. */
export function dressSystemBars(theme: AppTheme, mode: ThemeMode): void {
  const colors = { light: cssColor(theme.lightTheme.surface), dark: cssColor(theme.darkTheme.surface) };
  for (const meta of document.querySelectorAll<HTMLMetaElement>('meta[name=theme-color]')) {
    const own = meta.media.includes('dark') ? 'dark' : 'light';
    meta.content = colors[mode === 'system' ? own : mode];
  }
  if (isPackaged()) void dressStatusBar(mode);
}

async function dressStatusBar(mode: ThemeMode): Promise<void> {
  const { StatusBar, Style } = await import('@capacitor/status-bar');
  // The default goes with the phone, also when that turns dark in the evening.
  const styles = { light: Style.Light, dark: Style.Dark, system: Style.Default };
  await StatusBar.setStyle({ style: styles[mode] });
}
