/*
 * Builds the themes that come with the app from one full table of light and dark defaults plus
 * small tables of changes. Each theme resolves every colour key when the module loads: its own
 * change for that mode if there is one, otherwise the default for the same mode. Colours are
 * numbers with alpha in the top byte, then red, green and blue, so 0x4d9327ff is about 30% opaque
 * (77 / 255).
 */
import type { Argb } from '~/base/color_text.ts';
import { type AppColorScheme, type AppTheme, type ColorKey, schemeOf } from './color_scheme.ts';

/** The colours of the "Default" theme: light, dark. */
const defaults: Record<ColorKey, readonly [light: Argb, dark: Argb]> = {
  surface: [0xffffffff, 0xff1a202c],
  hover: [0xffe0f8ff, 0xff00bcf0],
  selector: [0xfff2fcff, 0xff1a202c],
  red: [0xfffb006d, 0xfffb006d],
  yellow: [0xffffd667, 0xfff7cf46],
  green: [0xff66cf80, 0xff66cf80],
  shader1: [0xff333333, 0xff131720],
  shader2: [0xff4f4f4f, 0xff1a202c],
  shader3: [0xff828282, 0xff363d49],
  shader4: [0xffbdbdbd, 0xff505469],
  shader5: [0xffe0e0e0, 0xffbbc3cd],
  shader6: [0xfff2f2f2, 0xfff2f2f2],
  shader7: [0xff333333, 0xffffffff],
  bg1: [0xfff7f8fc, 0xfff7f8fc],
  bg2: [0xffedeef2, 0xffedeef2],
  bg3: [0xffe2e4eb, 0xff00bcf0],
  bg4: [0xff2c144b, 0xff2c144b],
  tint1: [0xffe8e0ff, 0x4d9327ff],
  tint2: [0xffffe7fd, 0x66fc0088],
  tint3: [0xffffe7ee, 0x4dfc00e2],
  tint4: [0xffffefe3, 0x80be5b00],
  tint5: [0xfffff2cd, 0x33f8ee00],
  tint6: [0xfff5ffdc, 0x4d6dc300],
  tint7: [0xffddffd6, 0x5900bd2a],
  tint8: [0xffdefff1, 0x80008890],
  tint9: [0xffe1fbff, 0x4d0029ff],
  main1: [0xff00bcf0, 0xff00bcf0],
  main2: [0xff00b7ea, 0xff00b7ea],
  shadow: [0x26000000, 0xff0f131c],
  sidebarBg: [0xfff7f8fc, 0xff232b38],
  divider: [0xfff2f2f2, 0xff363d49],
  topbarBg: [0xffffffff, 0xff131720],
  icon: [0xff333333, 0xffbbc3cd],
  text: [0xff333333, 0xffbbc3cd],
  input: [0xffffffff, 0xff282e3a],
  hint: [0xff828282, 0xff59647a],
  primary: [0xff00bcf0, 0xff00bcf0],
  onPrimary: [0xffffffff, 0xff131720],
  hoverBG1: [0xffedeef2, 0xff00bcf0],
  hoverBG2: [0xffe0f8ff, 0xff00bcf0],
  hoverBG3: [0xfff2f2f2, 0xff363d49],
  hoverFG: [0xff333333, 0xff131720],
  questionBubbleBG: [0xfff2fcff, 0xff363d49],
  progressBarBGColor: [0xffe1fbff, 0xff363d49],
  toolbarColor: [0xff333333, 0xff282e3a],
  toggleButtonBGColor: [0xffe0e0e0, 0xff131720],
  calendarWeekendBGColor: [0xfffbfbfc, 0xff131720],
  gridRowCountColor: [0xff333333, 0xffbbc3cd],
};

/**
 * A key left out keeps the default of its mode, so editing `defaults` also alters each theme that
 * doesn't name that key.
 */
type Changes = Partial<Record<ColorKey, Argb>>;

const dandelionLight: Changes = {
  selector: 0xffffdf66,
  shader7: 0xff000000,
  bg1: 0xffffd13e,
  bg3: 0xffffcb00,
  main1: 0xffffcb00,
  main2: 0xffffcb00,
  sidebarBg: 0xff9bc53d,
  primary: 0xffffcb00,
  onPrimary: 0xff333333,
  hoverBG1: 0xffffcb00,
  hoverBG2: 0xffffdf66,
  questionBubbleBG: 0xffffdf66,
  toggleButtonBGColor: 0xffffcb00,
  gridRowCountColor: 0xff000000,
};

/**
 * Keys missing here come from the dark defaults, not from `dandelionLight`: `onPrimary` is
 * 0xff131720 by night although the light table sets 0xff333333.
 */
const dandelionDark: Changes = {
  surface: 0xff292929,
  hover: 0xff1f1f1f,
  yellow: 0xffffd667,
  shader1: 0xffffffff,
  shader3: 0xff828282,
  shader4: 0xffbdbdbd,
  bg1: 0xffd5a200,
  bg2: 0xff000000,
  bg3: 0xffffcb00,
  main1: 0xffffcb00,
  main2: 0xffffcb00,
  sidebarBg: 0xff25300e,
  hint: 0xffbbc3cd,
  primary: 0xffffcb00,
  hoverBG1: 0xffffcb00,
  hoverBG2: 0xffffcb00,
  calendarWeekendBGColor: 0xff121212,
  gridRowCountColor: 0xffffcb00,
};

/**
 * `tint9` shares its value with `main1`, `main2` and `primary`; the other tints stay at their
 * defaults.
 */
const lavenderLight: Changes = {
  hover: 0xffd8d6fc,
  selector: 0xffe5e3f9,
  shader7: 0xff000000,
  bg1: 0xffac59ff,
  bg3: 0xffd8d6fc,
  tint9: 0xffaba9e7,
  main1: 0xffaba9e7,
  main2: 0xffaba9e7,
  sidebarBg: 0xfff2f0f6,
  divider: 0xffd8d6fc,
  primary: 0xffaba9e7,
  onPrimary: 0xff333333,
  hoverBG1: 0xffd8d6fc,
  hoverBG2: 0xffd8d6fc,
  hoverBG3: 0xffd8d6fc,
  questionBubbleBG: 0xffe5e3f9,
  toggleButtonBGColor: 0xffe5e3f9,
  gridRowCountColor: 0xff000000,
};

/**
 * Changes the same keys as `dandelionDark`, and `shader5` besides.
 */
const lavenderDark: Changes = {
  surface: 0xff1b1a1d,
  hover: 0xffab00ff,
  yellow: 0xffffd667,
  shader1: 0xffffffff,
  shader3: 0xff828282,
  shader4: 0xffbdbdbd,
  shader5: 0xffffffff,
  bg1: 0xff8c23f6,
  bg2: 0xff000000,
  bg3: 0xffab00ff,
  main1: 0xffab00ff,
  main2: 0xffab00ff,
  sidebarBg: 0xff2d223b,
  hint: 0xffbbc3cd,
  primary: 0xffab00ff,
  hoverBG1: 0xffab00ff,
  hoverBG2: 0xffab00ff,
  calendarWeekendBGColor: 0xff121212,
  gridRowCountColor: 0xffab00ff,
};

function theme(themeName: string, light: Changes, dark: Changes): AppTheme {
  // `mode` is the index into each default pair, 0 for light and 1 for dark. `??` rather than `||`
  // lets a change to 0, fully transparent black, count as a change. For Lavender by night, `hover`
  // gives 0xffab00ff from the changes, while `text` falls back to 0xffbbc3cd.
  const scheme = (mode: 0 | 1, changes: Changes): AppColorScheme =>
    schemeOf((key) => changes[key] ?? defaults[key][mode]);
  return { builtIn: true, themeName, lightTheme: scheme(0, light), darkTheme: scheme(1, dark) };
}

/**
 * Also what `loadAppTheme` returns for an empty, unknown or unreadable name, so it has to exist
 * without reading any file.
 */
export const defaultTheme = theme('Default', {}, {});

/**
 * Names must differ, as `loadAppTheme` takes the first match, and looks here before it reads added
 * themes. Lemonade is Dandelion with a few keys replaced: the later `sidebarBg` wins over the
 * spread one.
 */
export const builtInAppThemes: readonly AppTheme[] = [
  defaultTheme,
  theme('Dandelion', dandelionLight, dandelionDark),
  theme(
    'Lemonade',
    { ...dandelionLight, sidebarBg: 0xfffaf0c8 },
    { ...dandelionDark, shadow: 0xff000000, sidebarBg: 0xff232b38 },
  ),
  theme('Lavender', lavenderLight, lavenderDark),
];
