import { cssColor, parseColorString } from '~/base/color_text.ts';

/** A colour as people type it: six hexadecimal digits, and per cent. */
type TypedColor = { readonly hex: string; readonly opacity: string };

/** What the fields begin with; white for a colour that has no digits, and for none. */
export function typedColorOf(stored: string): TypedColor {
  const color = parseColorString(stored);
  if (color === null) return { hex: 'FFFFFF', opacity: '100' };
  return {
    hex: cssColor(color).slice(1, 7).toUpperCase(),
    opacity: ((color >>> 24) / 2.55).toFixed(0),
  };
}

/** The colour as it is stored, such as "0x7fff0000"; null while it can't be read. */
export function composeCustomColor({ hex, opacity }: TypedColor): string | null {
  const digits = /^#?([\da-f]{6})$/i.exec(hex.trim())?.[1];
  const percent = /^(\d*)\s*%?$/.exec(opacity.trim())?.[1];
  if (digits === undefined || percent === undefined) return null;
  const alpha = Math.round(Math.min(Number(percent || 100), 100) * 2.55);
  return `0x${alpha.toString(16).padStart(2, '0')}${digits}`;
}
