/*
 * Turns a theme and a mode into one flat record of CSS values, keyed by role. `themeRoles` picks
 * the light or dark scheme and lays several groups over each other: fixed values, grounds moved to
 * suit the page colour, roles worked out from the main colour, and colours taken straight from the
 * scheme or the toolbar table. Colours held as numbers have alpha in the top byte and pass through
 * `cssColor` on their way out; fixed roles are CSS text already.
 */
import { type Argb, cssColor } from '~/base/color_text.ts';
import { defaultTheme } from './built_in_themes.ts';
import { contrast, mix, opaque, readableOn } from './color_mixing.ts';
import type { AppColorScheme, AppTheme } from './color_scheme.ts';

export type Mode = 'light' | 'dark';

/** What doesn't depend on the theme's own colours. Grounds are those of the default theme. */
const fixedRoles = {
  light: {
    raised: '#ffffff',
    sunken: '#f7f8fc',
    'text-strong': '#1f2329',
    'text-2': '#6b6f76',
    'text-off': '#999ba0',
    'icon-2': '#6b6f76',
    line: '#ecedf1',
    'line-strong': '#dfe2e9',
    danger: '#d6005d',
    'danger-soft': '#ffe7ee',
    press: 'rgba(31, 35, 41, 0.06)',
    scrim: 'rgba(19, 23, 32, 0.42)',
    star: '#ffc21a',
    'star-line': '#b57500',
    keyboard: '#d3d6dd',
    'on-tint': '#333333',
    'cover-dim': '1',
    'mark-blend': 'darken',
    'shadow-card': '0 1px 2px rgba(31, 35, 41, 0.05)',
    'shadow-board-card': '0 0 0 1px rgba(223, 226, 233, 0.5), 0 2px 4px rgba(223, 226, 233, 0.5)',
    'shadow-float': '0 2px 6px rgba(31, 35, 41, 0.06), 0 8px 24px rgba(31, 35, 41, 0.1)',
    'shadow-sheet': '0 -4px 32px rgba(31, 35, 41, 0.14)',
    sheet: '#f7f8fb',
  },
  dark: {
    raised: '#232b38',
    sunken: '#131720',
    'text-strong': '#f3f3f8',
    'text-2': '#949dab',
    'text-off': '#59647a',
    'icon-2': '#949dab',
    line: '#2a3240',
    'line-strong': '#363d49',
    danger: '#ff6fa3',
    'danger-soft': 'rgba(251, 0, 109, 0.18)',
    press: 'rgba(243, 243, 248, 0.07)',
    scrim: 'rgba(8, 10, 15, 0.6)',
    star: '#f7cf46',
    'star-line': '#f7cf46',
    keyboard: '#2b2f37',
    'on-tint': '#f3f3f8',
    'cover-dim': '0.86',
    'mark-blend': 'lighten',
    'shadow-card': 'none',
    'shadow-board-card': 'none',
    'shadow-float': '0 2px 6px rgba(0, 0, 0, 0.24), 0 8px 24px rgba(0, 0, 0, 0.32)',
    'shadow-sheet': '0 -4px 32px rgba(0, 0, 0, 0.4)',
    sheet: '#1a202c',
  },
} as const;

/** The phone toolbar and the menus above it. */
const toolbarColors = {
  light: {
    'toolbar-1': 0xfff3f3f8,
    'toolbar-icon': 0xff1f2329,
    'toolbar-icon-off': 0xff999ba0,
    'toolbar-4': 0x1f232914,
    'toolbar-5': 0x1f232914,
    'toolbar-6': 0xffffffff,
    'toolbar-7': 0xfff2f2f7,
    'toolbar-8': 0xff00bcf0,
    'toolbar-9': 0xff1f2329,
    'toolbar-10': 0xff999ba0,
    'toolbar-11': 0xffffffff,
    'toolbar-12': 0x2d000000,
    'on-toolbar-8': 0xff131720,
  },
  dark: {
    'toolbar-1': 0xff1f2329,
    'toolbar-icon': 0xfff3f3f8,
    'toolbar-icon-off': 0xff55565b,
    'toolbar-4': 0xff00bcf0,
    'toolbar-5': 0xff3a3d43,
    'toolbar-6': 0xff23262b,
    'toolbar-7': 0xff2d3036,
    'toolbar-8': 0xff00bcf0,
    'toolbar-9': 0xfff3f3f8,
    'toolbar-10': 0xff55565b,
    'toolbar-11': 0xff1f2329,
    'toolbar-12': 0x50707070,
    'on-toolbar-8': 0xff131720,
  },
} as const;

/** Colours of the scheme that screens read as they are. */
const schemeColors = {
  text: 'text',
  icon: 'icon',
  red: 'red',
  yellow: 'yellow',
  green: 'green',
  tint1: 'tint1',
  tint2: 'tint2',
  tint3: 'tint3',
  tint4: 'tint4',
  tint5: 'tint5',
  tint6: 'tint6',
  tint7: 'tint7',
  tint8: 'tint8',
  tint9: 'tint9',
  'progress-bg': 'progressBarBGColor',
  'toggle-bg': 'toggleButtonBGColor',
  'weekend-bg': 'calendarWeekendBGColor',
  'row-count': 'gridRowCountColor',
  'hover-1': 'hoverBG1',
  'hover-3': 'hoverBG3',
  'bg-3': 'bg3',
  'shader-3': 'shader3',
  'shader-5': 'shader5',
} as const satisfies Record<string, keyof AppColorScheme>;

/**
 * The names are read from the light tables only. A role added there needs a dark value too,
 * because the cast at the end of `themeRoles` keeps the type check from noticing a gap.
 */
type RoleName =
  | keyof (typeof fixedRoles)['light']
  | keyof (typeof toolbarColors)['light']
  | keyof typeof schemeColors
  | keyof ReturnType<typeof accentRoles>
  | 'page'
  | 'scroll-thumb';

/** Marks, links and fills in the theme's main colour, each strong enough to be read where it stands. */
function accentRoles(scheme: AppColorScheme, mode: Mode) {
  const accent = scheme.primary;
  // Goes by the colour, not by the theme's name: any scheme with this main colour gets the
  // hand-picked values below. Both modes compare with the light theme's colour.
  const isDefault = accent === defaultTheme.lightTheme.primary;
  // Asks for a form of the accent that reaches the wanted contrast on the page. The 3.2 and 4.6
  // below lie just above the 3 and 4.5 that the theme test demands.
  const readable = (wanted: number) => cssColor(readableOn(scheme.surface, accent, wanted));
  // The masks drop alpha and leave one byte each: 0xff00bcf0 gives 0, 188 and 240.
  const [red, green, blue] = [(accent >>> 16) & 255, (accent >>> 8) & 255, accent & 255];
  const darkLabel: Argb = 0xff131720;
  // Labels on a fill are dark where that reaches 4.5, and white otherwise. The soft accent is
  // translucent in dark mode, so it tints whatever lies below it, while in light mode it is worked
  // out against the page colour.
  return {
    accent: cssColor(accent),
    'accent-icon': isDefault && mode === 'light' ? '#0095c2' : readable(3.2),
    'accent-text': isDefault && mode === 'light' ? '#00779a' : readable(4.6),
    'accent-fill': cssColor(accent),
    'on-accent-fill': contrast(accent, darkLabel) >= 4.5 ? cssColor(darkLabel) : '#ffffff',
    'accent-soft':
      mode === 'dark'
        ? `rgba(${red}, ${green}, ${blue}, 0.16)`
        : isDefault
          ? '#e0f8ff'
          : cssColor(mix(scheme.surface, accent, 0.16)),
  };
}

/** A theme with another page colour keeps the steps between its grounds that the default theme has. */
function groundRoles(scheme: AppColorScheme, mode: Mode): Record<string, string> {
  const usual = defaultTheme[mode === 'dark' ? 'darkTheme' : 'lightTheme'].surface;
  // An empty record overrides nothing, so the fixed grounds stand as they are.
  if (scheme.surface === usual) return {};
  // Only for roles that are "#" and six digits in both modes, since the text is parsed as one hex
  // number.
  const moved = (role: 'raised' | 'sunken' | 'line' | 'line-strong') => {
    const color = Number.parseInt(fixedRoles[mode][role].slice(1), 16);
    // Shifts one channel by the distance between the two pages. If the usual page has 26 there,
    // the raised ground 35 and this page 40, the result is 40 + 35 - 26 = 49: still 9 above its
    // page.
    const at = (shift: number) => {
      const part = (value: Argb) => (value >>> shift) & 255;
      return part(scheme.surface) + part(color) - part(usual);
    };
    return cssColor(opaque(at(16), at(8), at(0)));
  };
  // Just these four follow the page. Other fixed grounds, such as "sheet", keep their colour in
  // every theme.
  return {
    raised: moved('raised'),
    sunken: moved('sunken'),
    line: moved('line'),
    'line-strong': moved('line-strong'),
  };
}

/** Every colour and shadow that a screen may name, by the name of its CSS variable without the dashes. */
export function themeRoles(theme: AppTheme, mode: Mode): Record<RoleName, string> {
  const scheme = mode === 'dark' ? theme.darkTheme : theme.lightTheme;
  const css = (colors: Record<string, Argb>) =>
    Object.fromEntries(Object.entries(colors).map(([name, color]) => [name, cssColor(color)]));
  // Swaps each role name for the scheme's number, so "hover-1" holds `hoverBG1`; `css` turns the
  // numbers into text below.
  const own = Object.fromEntries(Object.entries(schemeColors).map(([name, key]) => [name, scheme[key]]));
  // Later groups win. `groundRoles` has to follow `fixedRoles`, or the moved grounds would be
  // overwritten by the fixed ones; the other groups share no names.
  return {
    page: cssColor(scheme.surface),
    'scroll-thumb': cssColor(mode === 'dark' ? scheme.hoverBG3 : scheme.hoverBG1),
    ...fixedRoles[mode],
    ...groundRoles(scheme, mode),
    ...accentRoles(scheme, mode),
    ...css(own),
    ...css(toolbarColors[mode]),
  } as Record<RoleName, string>;
}
