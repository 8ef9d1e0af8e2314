/*
 * Draws a picture for a page out of three choices: a colour, a drawing and whether it is mirrored.
 * The colour only sets `--hue` on the svg, while each Shape brings its own `--dark` and
 * `--chroma`, so every drawing goes with every colour. The exported lists of names are taken from
 * the same objects in which the component looks up its choices, and plainCoverOf picks from those
 * lists by position.
 */
import type { ReactNode } from 'react';
import css from './plain_cover.module.css';

/**
 * Order and number of the entries count: plainCoverOf takes a remainder by the length and uses it
 * as an index, so adding, removing or moving a colour gives pages other covers than the ones
 * people know.
 */
const hues = { sea: 222, wood: 145, heather: 295, corn: 85, rose: 10 };

type CoverColor = keyof typeof hues;
/**
 * Object.keys is typed as string[], hence the cast. Keys like these keep the order in which they
 * are written, so an index means the same colour after each start.
 */
export const coverColors = Object.keys(hues) as CoverColor[];

/** The nearer a shape, the darker. */
const Shape = ({ dark, chroma, d }: { dark: number; chroma: number; d: string }) => (
  <path className={css.shape} style={{ '--dark': dark, '--chroma': chroma } as object} d={d} />
);

/**
 * Drawn from back to front in a box of 146 by 90, since later svg shapes paint over earlier ones.
 * As with the hues, a change to the order or number of the keys changes the covers of existing
 * pages.
 */
const drawings = {
  hills: (
    <>
      <circle cx="109" cy="27" r="9" strokeWidth="13.5" />
      <Shape
        dark={0.16}
        chroma={0.08}
        d="M0 53c9-3 16 3 28 0 14-4 16-9 34-10 18-1 32-7 46-4 15 3 22 14 38 12v39H0Z"
      />
      <Shape dark={0.27} chroma={0.11} d="M0 66c14-7 26-12 42-9 18 4 26 13 44 11 22-3 36-10 60-6v28H0Z" />
      <Shape dark={0.42} chroma={0.11} d="M0 80c16-6 34-9 52-5 22 5 34 8 54 4 16-3 28-4 40-2v13H0Z" />
    </>
  ),
  sea: (
    <>
      <circle cx="98" cy="44" r="13" strokeWidth="19.5" />
      <Shape dark={0.14} chroma={0.075} d="M0 45h146v45H0Z" />
      <path className={css.glitter} d="M84 49.5h28M89 54h18M94 58.5h9" />
      <Shape dark={0.23} chroma={0.1} d="M0 60q9-4 18 0t18 0 18 0 18 0 18 0 18 0 18 0 20 0v30H0Z" />
      <Shape dark={0.33} chroma={0.115} d="M0 71q12-5 24 0t24 0 24 0 24 0 24 0 26 0v19H0Z" />
      <Shape dark={0.44} chroma={0.11} d="M0 82q15-5 30 0t30 0 30 0 30 0 26 0v8H0Z" />
      <path d="M44 33v17H31Zm2.5 6 8 11h-8Z" />
      <Shape dark={0.5} chroma={0.1} d="M29 52h27l-4 5.5H33Z" />
    </>
  ),
  dunes: (
    <>
      <circle cx="36" cy="24" r="8" strokeWidth="12" />
      <Shape dark={0.13} chroma={0.075} d="M0 58c28-2 48-18 74-19 26 0 46 15 72 17v34H0Z" />
      <Shape dark={0.21} chroma={0.1} d="M74 39c-9 8 5 14-5 22-8 7-26 10-44 12h121V56c-26-2-46-17-72-17Z" />
      <Shape dark={0.26} chroma={0.11} d="M0 76c22-1 34-13 56-14 24 0 44 13 90 10v18H0Z" />
      <Shape dark={0.38} chroma={0.115} d="M56 62c-6 6 6 9-2 15-8 5-30 7-54 8v5h146V72c-46 3-66-10-90-10Z" />
    </>
  ),
} satisfies Record<string, ReactNode>;

type CoverDrawing = keyof typeof drawings;
export const coverDrawings = Object.keys(drawings) as CoverDrawing[];

export interface PlainCoverProps {
  color: CoverColor;
  drawing: CoverDrawing;
  /**
   * Flips the picture from left to right, which doubles the variety: 5 colours, 3 drawings and 2
   * directions make 30 covers.
   */
  isMirrored: boolean;
}

/** A quiet view for pages without a cover. */
export const PlainCover = ({ color, drawing, isMirrored }: PlainCoverProps) => (
  <svg
    className={css.cover}
    data-color={color}
    style={{ '--hue': hues[color], scale: isMirrored ? '-1 1' : undefined } as object}
    viewBox="0 0 146 90"
    preserveAspectRatio="xMidYMax slice"
    aria-hidden="true"
  >
    {drawings[drawing]}
  </svg>
);
