import type { Argb } from '~/base/color_text.ts';

const channels = (color: Argb) => [(color >>> 16) & 255, (color >>> 8) & 255, color & 255] as const;

export function opaque(red: number, green: number, blue: number): Argb {
  const [r, g, b] = [red, green, blue].map((value) => Math.max(0, Math.min(255, Math.round(value))));
  return ((255 << 24) | (r! << 16) | (g! << 8) | b!) >>> 0;
}

/** Lays `share` (0 to 1) of the second colour over the first. */
export function mix(first: Argb, second: Argb, share: number): Argb {
  const [a, b] = [channels(first), channels(second)];
  return opaque(...(a.map((value, i) => value + (b[i]! - value) * share) as [number, number, number]));
}

function luminance(color: Argb): number {
  const [r, g, b] = channels(color).map((value) => {
    const part = value / 255;
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * r! + 0.7152 * g! + 0.0722 * b!;
}

/** How well one colour reads on the other: 1 (not at all) to 21 (black on white). */
export function contrast(first: Argb, second: Argb): number {
  const [dark, light] = [luminance(first), luminance(second)].sort((a, b) => a - b);
  return (light! + 0.05) / (dark! + 0.05);
}

/** The colour itself, or the nearest step towards black or white that reads on `ground`. */
export function readableOn(ground: Argb, color: Argb, wanted: number): Argb {
  const end = contrast(ground, 0xff000000) > contrast(ground, 0xffffffff) ? 0xff000000 : 0xffffffff;
  for (let share = 0; share < 1; share += 0.02) {
    const step = mix(color, end, share);
    if (contrast(step, ground) >= wanted) return step;
  }
  return end;
}
