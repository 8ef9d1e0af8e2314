/**
 * One colour by day and another by night, as CSS. In style sheets it stands written out. Browsers have a function for
 * it, which Safari lacked until 17.5.
 */
export const byDayOrNight = (day: string, night: string): string =>
  `var(--by-day, ${day}) var(--by-night, ${night})`;
