/** A colour as a whole number: alpha, red, green and blue, 8 bits each. */
export type Argb = number;

/** Reads the colours of documents: `rgb(…)`, `rgba(…)`, `#…` and `0x…`. Null for all else. */
export function parseColorString(text: string): Argb | null {
  const rgb = /^rgba?\((\d+),\s*(\d+),\s*(\d+)(?:,\s*([\d.]+))?\)$/.exec(text);
  if (rgb && text.startsWith('rgba') === (rgb[4] !== undefined)) {
    const alpha = rgb[4] === undefined ? 255 : Math.trunc(Number(rgb[4]) * 255);
    const parts = [alpha, Number(rgb[1]), Number(rgb[2]), Number(rgb[3])];
    return parts.every(Number.isSafeInteger)
      ? parts.reduce((color, part) => color * 256 + (part % 256), 0)
      : null;
  }
  const hex = /^(?:0x|#)([0-9A-Fa-f]{6}|[0-9A-Fa-f]{8})$/.exec(text);
  return hex ? Number.parseInt(hex[1]!.padStart(8, 'f'), 16) : null;
}

const integerText = /^\s*[+-]?(0x[0-9a-f]+|\d+)\s*$/i;

/** Reads the colours of themes and settings, "0xffe0f8ff" or plain decimal digits; text that is no number gives the fully transparent 0. */
export function readHexColor(text: string): Argb {
  if (!integerText.test(text)) return 0;
  const digits = text.trim();
  const negative = digits.startsWith('-');
  const value = BigInt(digits.replace(/^[+-]/, ''));
  return Number(BigInt.asUintN(32, negative ? -value : value));
}

/** As `readHexColor`, but undefined for text that is no number: for colours that may be unset. */
export const readOptionalColor = (text: string): Argb | undefined =>
  integerText.test(text) ? readHexColor(text) : undefined;

/** The colour as it is stored: "0xffe0f8ff". */
export const writeHexColor = (color: Argb): string => `0x${digitsOf(color, 8)}`;

/** The colour as CSS writes it: "#e0f8ff", or "#2c144bcc" when it is see-through. */
export function cssColor(color: Argb): string {
  const alpha = color >>> 24;
  return `#${digitsOf(color & 0xffffff, 6)}${alpha === 255 ? '' : digitsOf(alpha, 2)}`;
}

/** The colour for other programs, of which not all know a see-through "#2c144bcc". */
export function rgbaColor(color: Argb): string {
  const [alpha, ...channels] = [24, 16, 8, 0].map((shift) => (color >>> shift) & 255);
  return `rgba(${channels.join(', ')}, ${Math.ceil((alpha! / 255) * 1000) / 1000})`;
}

const digitsOf = (number: number, length: number) => (number >>> 0).toString(16).padStart(length, '0');
