import type { CSSProperties } from 'react';

interface FontDetails {
  fontSize?: number;
  fontWeight?: number;
  color?: string;
  /** A multiple of the size. */
  lineHeight?: number;
}

/** The families to draw with when `family` is asked for: the letters that it lacks, or all, come from the usual one. */
export const fontFamilies = (family = '', usual = 'var(--font-usual)'): string =>
  family === '' || family === 'Poppins' ? usual : `${JSON.stringify(family)}, ${usual}`;

/** The style of a text in a font that a person has chosen. */
export function fontStyleWithFallback(
  family: string,
  { fontSize = 12, fontWeight = 400, color, lineHeight }: FontDetails = {},
): CSSProperties {
  return {
    fontFamily: fontFamilies(family),
    fontSize,
    fontWeight,
    color,
    lineHeight,
    letterSpacing: `${fontSize * 0.005}px`,
  };
}
