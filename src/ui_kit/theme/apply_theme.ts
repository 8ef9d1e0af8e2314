import './base.css';
import './fonts.css';
import '../paper/paper.css';
import type { AppTheme } from './color_scheme.ts';
import { fontFamilies } from './font_style.ts';
import { type Mode, themeRoles } from './theme_roles.ts';

export type ThemeMode = Mode | 'system';

/**
 * The theme as a style sheet. The page's `data-mode` chooses the mode, and without it the device does;
 * any element may carry its own `data-mode` to show its content in that mode. Paper is always light.
 */
export function themeStyleSheet(theme: AppTheme): string {
  const block = (mode: Mode) => {
    const roles = Object.entries(themeRoles(theme, mode)).map(([name, value]) => `--${name}:${value};`);
    // `var(--by-day, …)` is the value behind the comma where the property is `initial`, and empty where it is a blank.
    const [day, night] = mode === 'light' ? ['initial', ' '] : [' ', 'initial'];
    return `{color-scheme:${mode};--by-day:${day};--by-night:${night};${roles.join('')}}`;
  };
  return [
    `:root,[data-mode]${block('light')}`,
    `@media screen and (prefers-color-scheme: dark){:root:not([data-mode])${block('dark')}}`,
    `@media screen{[data-mode='dark']${block('dark')}}`,
  ].join('\n');
}

/** The families that a person has chosen for the app's texts and for code. */
interface ThemeFonts {
  readonly font: string;
  readonly monospaceFont: string;
}

/** Where the system has colours of its own, as for people who need strong ones. */
function followForcedColors(): void {
  const forced = matchMedia('(forced-colors: active)');
  const load = () => forced.matches && void import('./forced_colors.css');
  forced.addEventListener('change', load);
  load();
}

let worn = '';

/** Dresses the page in a theme. A change of theme or mode fades; the first call shows at once. */
export function applyTheme(theme: AppTheme, mode: ThemeMode, fonts?: ThemeFonts): void {
  const sheet = themeStyleSheet(theme);
  const font = fontFamilies(fonts?.font);
  const monospaceFont = fontFamilies(fonts?.monospaceFont, 'var(--font-mono-usual)');
  const wanted = JSON.stringify([mode, font, monospaceFont, sheet]);
  if (worn === wanted) return;
  const isFirst = worn === '';
  worn = wanted;
  if (isFirst) followForcedColors();

  const dress = () => {
    const root = document.documentElement;
    const style = document.getElementById('theme') ?? document.createElement('style');
    style.id = 'theme';
    style.textContent = sheet;
    document.head.append(style);
    root.style.setProperty('--font', font);
    root.style.setProperty('--font-mono', monospaceFont);
    if (mode === 'system') delete root.dataset.mode;
    else root.dataset.mode = mode;
  };
  if (isFirst || !document.startViewTransition || document.visibilityState !== 'visible') dress();
  else document.startViewTransition(dress);
}
