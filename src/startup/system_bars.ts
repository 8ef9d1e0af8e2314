import { isPackaged } from '~/platform/packaged.ts';
import type { ThemeMode } from '~/ui_kit/theme/apply_theme.ts';
import type { AppTheme } from '~/ui_kit/theme/color_scheme.ts';
import { cssColor } from '~/ui_kit/theme/hex_color.ts';

const deviceIsDark = matchMedia('(prefers-color-scheme: dark)');

/** Lets the phone's own bars go on in the colour of the page, with icons that can be read on it. */
export function dressSystemBars(theme: AppTheme, mode: ThemeMode): void {
  const colors = { light: cssColor(theme.lightTheme.surface), dark: cssColor(theme.darkTheme.surface) };
  for (const meta of document.querySelectorAll<HTMLMetaElement>('meta[name=theme-color]')) {
    const own = meta.media.includes('dark') ? 'dark' : 'light';
    meta.content = colors[mode === 'system' ? own : mode];
  }
  if (isPackaged()) void dressStatusBar(mode === 'system' ? deviceIsDark.matches : mode === 'dark');
}

async function dressStatusBar(isDark: boolean): Promise<void> {
  const { StatusBar, Style } = await import('@capacitor/status-bar');
  await StatusBar.setStyle({ style: isDark ? Style.Dark : Style.Light });
}
