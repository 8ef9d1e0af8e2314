/** Reads `rgb(…)`, `rgba(…)`, `#…` and `0x…` as a 32-bit colour: alpha, red, green, blue. Null for all else. */
export function parseColorString(text: string): number | null {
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
