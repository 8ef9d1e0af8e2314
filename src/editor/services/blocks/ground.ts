import type { CSSProperties } from 'react';
import { type Argb, cssColor, parseColorString } from '~/base/color_text.ts';
import { byDayOrNight } from '~/ui_kit/theme/by_day_or_night.ts';
import { contrast, mix, readableOn } from '~/ui_kit/theme/color_mixing.ts';
import { tintColor, tintOfId } from '~/ui_kit/theme/nuvex_tint.ts';

/** The colours that documents hold, so that words can be read by day and by night, wherever they come from. */

/** A ground of the stored colour, and inks that can be read on it; null for none. */
export function groundOf(stored: unknown): CSSProperties | null {
  const tint = typeof stored === 'string' && tintOfId(stored);
  if (tint) return ground(tintColor(tint), 'var(--on-tint)');
  // People choose other colours, too, and documents from elsewhere hold some: the same by day and by night.
  const color = colorOf(stored);
  return color === null
    ? null
    : ground(
        cssColor(color),
        byDayAndNight((page) => inkOn(over(page, color))),
      );
}

/** The stored colour of words, or the nearest one that can be read on the ground; null for none. */
export function inkOf(stored: unknown, storedGround: unknown): string | null {
  const [color, ground] = [colorOf(stored), colorOf(storedGround)];
  if (color === null) return null;
  return byDayAndNight((page) =>
    readableOn(ground === null ? page : over(page, ground), color, leastContrast),
  );
}

/** Less than people are used to, but no colour that they can choose here is another one then. */
const leastContrast = 2;

function colorOf(stored: unknown): Argb | null {
  const color = typeof stored === 'string' ? parseColorString(stored) : null;
  return color === null || color >>> 24 === 0 ? null : color;
}

const over = (page: Argb, color: Argb): Argb => mix(page, color, (color >>> 24) / 255);

function byDayAndNight(colorOn: (page: Argb) => Argb): string {
  const [byDay, byNight] = [whitePage, darkPage].map((page) => cssColor(colorOn(page)));
  return byDay === byNight ? byDay! : byDayOrNight(byDay!, byNight!);
}

const whitePage = 0xffffffff;
const darkPage = 0xff1a202c;
const darkInk = 0xff1f2329;
const lightInk = 0xfff3f3f8;

const inkOn = (color: Argb): Argb =>
  contrast(color, darkInk) > contrast(color, lightInk) ? darkInk : lightInk;

const ground = (background: string, ink: string) =>
  ({ background, color: ink, '--text-strong': ink, '--text-2': ink, '--icon-2': ink }) as CSSProperties;
