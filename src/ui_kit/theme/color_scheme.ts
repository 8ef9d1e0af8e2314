import { type Argb, readHexColor, writeHexColor } from '~/base/color_text.ts';

/** The keys of a colour scheme, in the order in which theme files hold them. */
export const colorSchemeKeys = [
  ...['surface', 'hover', 'selector', 'red', 'yellow', 'green'],
  ...['shader1', 'shader2', 'shader3', 'shader4', 'shader5', 'shader6', 'shader7'],
  ...['bg1', 'bg2', 'bg3', 'bg4'],
  ...['tint1', 'tint2', 'tint3', 'tint4', 'tint5', 'tint6', 'tint7', 'tint8', 'tint9'],
  ...['main1', 'main2', 'shadow', 'sidebarBg', 'divider', 'topbarBg', 'icon', 'text', 'input', 'hint'],
  ...['primary', 'onPrimary', 'hoverBG1', 'hoverBG2', 'hoverBG3', 'hoverFG'],
  ...['questionBubbleBG', 'progressBarBGColor', 'toolbarColor', 'toggleButtonBGColor'],
  ...['calendarWeekendBGColor', 'gridRowCountColor'],
] as const;

export type ColorKey = (typeof colorSchemeKeys)[number];

/** Every colour of one mode, light or dark, of a theme. */
export type AppColorScheme = Readonly<Record<ColorKey, Argb>>;

/** A named pair of schemes. */
export interface AppTheme {
  readonly builtIn: boolean;
  readonly themeName: string;
  readonly lightTheme: AppColorScheme;
  readonly darkTheme: AppColorScheme;
}

/** Reads a scheme from a theme file; throws a TypeError that names the first key that isn't a text. */
export function colorSchemeFromJson(json: Record<string, unknown>): AppColorScheme {
  return schemeOf((key) => {
    const text = Object.hasOwn(json, key) ? json[key] : undefined;
    if (typeof text !== 'string')
      throw new TypeError(`The colour "${key}" must be a text, but is ${typeof text}.`);
    return readHexColor(text);
  });
}

export function colorSchemeToJson(scheme: AppColorScheme): Record<ColorKey, string> {
  return Object.fromEntries(colorSchemeKeys.map((key) => [key, writeHexColor(scheme[key])])) as Record<
    ColorKey,
    string
  >;
}

export function schemeOf(colorOf: (key: ColorKey) => Argb): AppColorScheme {
  return Object.freeze(
    Object.fromEntries(colorSchemeKeys.map((key) => [key, colorOf(key)])),
  ) as AppColorScheme;
}
