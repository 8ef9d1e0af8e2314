import type { CSSProperties } from 'react';

interface FontDetails {
  fontSize?: number;
  fontWeight?: number;
  color?: string;
  /** A multiple of the size. */
  lineHeight?: number;
}

/**
 * The families to draw with when `family` is asked for, whose files then come: the letters that it lacks, or all,
 * come from the usual one.
 */
export function fontFamilies(family = '', usual = 'var(--font-usual)'): string {
  if (family === '' || family === 'Poppins') return usual;
  void loadChosenFonts();
  // A file with all weights goes by a name of its own.
  return `${JSON.stringify(`${family} Variable`)}, ${JSON.stringify(family)}, ${usual}`;
}

/** How the names of a font's files begin. */
export const fontFiles = (family: string): string => `font-${family.toLowerCase().replaceAll(' ', '-')}`;

/** Says where the files are of all fonts that can be chosen. Without a network the usual one serves. */
export const loadChosenFonts = (): Promise<unknown> => import('./chosen_fonts.ts').catch(() => {});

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
