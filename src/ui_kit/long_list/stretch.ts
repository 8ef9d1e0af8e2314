/** A part of a list, in pixels from where the list begins. */
export interface Stretch {
  readonly from: number;
  readonly to: number;
}

/** How the part that is drawn goes along with the one in sight. */
export interface Pace {
  /** So much is drawn beyond what is in sight, on either side: a fast finger seldom sees anything come. */
  readonly spare: number;
  /** It goes along in steps of so much: most of the scrolling then draws nothing. */
  readonly step: number;
}

/** The part of a list to draw, when the list lies here and can be seen from `start` to `end`. */
export function stretchBetween(
  listStart: number,
  start: number,
  end: number,
  { spare, step }: Pace,
): Stretch {
  return {
    from: Math.floor((start - listStart - spare) / step) * step,
    to: Math.ceil((Math.max(start, end) - listStart + spare) / step) * step,
  };
}
