import { type Argb, parseColorString } from '~/base/color_text.ts';

let canvas: OffscreenCanvasRenderingContext2D | null = null;
const known = new Map<string, Argb | null>();
/** Pages from outside could name colours without end. */
const mostKnown = 1000;

/**
 * Reads a CSS colour: "red", "#f00", "rgb(255 0 0)", "oklch(0.6 0.2 30)". Without a browser it only reads those that
 * documents store. Null for what is no colour.
 */
export function readCssColor(text: string): Argb | null {
  if (typeof OffscreenCanvas === 'undefined') return parseColorString(text);
  let color = known.get(text);
  if (color === undefined) {
    if (known.size >= mostKnown) known.clear();
    color = askBrowser(text);
    known.set(text, color);
  }
  return color;
}

function askBrowser(text: string): Argb | null {
  canvas ??= new OffscreenCanvas(1, 1).getContext('2d')!;
  // It passes over what is no colour, and keeps the one before.
  const [written, other] = ['#010203', '#040506'].map((before) => {
    canvas!.fillStyle = before;
    canvas!.fillStyle = text;
    return String(canvas!.fillStyle);
  });
  if (written !== other) return null;
  const plain = parseColorString(written!);
  if (plain !== null) return plain;
  // Newer kinds of colours are returned as they were written. Mixing one with itself converts it to `srgb`.
  canvas.fillStyle = `color-mix(in srgb, ${text}, ${text})`;
  const mixed = /^color\(srgb ([-\d.e]+) ([-\d.e]+) ([-\d.e]+)(?: \/ ([\d.]+))?\)$/.exec(
    String(canvas.fillStyle),
  );
  if (!mixed) return null;
  const [red, green, blue, alpha = '1'] = mixed.slice(1);
  return [alpha, red, green, blue]
    .map((part) => Math.round(Math.min(Math.max(Number(part), 0), 1) * 255))
    .reduce((color, part) => color * 256 + part, 0);
}
