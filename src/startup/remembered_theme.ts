import { type ThemeMode, themeStyleSheet } from '~/ui_kit/theme/apply_theme.ts';
import type { AppTheme } from '~/ui_kit/theme/color_scheme.ts';

/** Keeps the theme where index.html finds it, so that the next start has the right colours from its first moment. */
export function rememberTheme(theme: AppTheme, mode: ThemeMode): void {
  try {
    localStorage.setItem('theme', JSON.stringify({ sheet: themeStyleSheet(theme), mode }));
  } catch {
    // Without storage the next start begins in the usual colours.
  }
}
