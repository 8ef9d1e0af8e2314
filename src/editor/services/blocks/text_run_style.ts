import type { CSSProperties } from 'react';
import { cssColor, parseColorString } from '~/base/color_text.ts';
import { type Attributes, attributeOf } from '~/editor/core/attributes.ts';
import { fontFamilies } from '~/ui_kit/theme/font_style.ts';
import { combineTextStyle, type EditorStyle, type TextLook } from './editor_style.ts';

/** What a run's attributes add to the look of the text around it; undefined for plain text. */
export function textRunStyle(
  attributes: Attributes | undefined,
  looks: EditorStyle['attributes'],
): CSSProperties | undefined {
  if (!attributes) return undefined;
  let style: CSSProperties | undefined;
  const add = (other: CSSProperties) => {
    style = combineTextStyle(style ?? {}, other);
  };
  for (const look of ['bold', 'italic', 'underline', 'strikethrough', 'href', 'code'] as const) {
    if (isOn(look, attributeOf(attributes, look))) add(looks[look]);
  }
  const color = (key: string) => cssColorOf(attributeOf(attributes, key));
  // What a search has found stays visible on marked text.
  const background = color('find_bg_color') ?? color('bg_color');
  if (background) add({ background });
  // The colours behind words are light ones, in the dark as well.
  const ink = color('font_color') ?? (background && inkOnMarked);
  if (ink) add({ color: ink });
  const family = attributeOf(attributes, 'font_family');
  if (typeof family === 'string') add({ fontFamily: fontFamilies(family) });
  const size = attributeOf(attributes, 'font_size');
  // Its line grows with it, in a heading, too: no letter reaches over the lines around it.
  if (typeof size === 'number') add({ fontSize: Math.min(Math.max(size, 8), 96), lineHeight: 1.5 });
  return style;
}

const inkOnMarked = '#1f2329';

const isOn = (look: TextLook, value: unknown) =>
  look === 'href' ? typeof value === 'string' : value === true;

/** The CSS colour that a stored colour text means; null when it is none. */
export function cssColorOf(stored: unknown): string | null {
  const color = typeof stored === 'string' ? parseColorString(stored) : null;
  return color === null ? null : cssColor(color);
}
